/*
 * Draws a dot in the theme colour that belongs to a status.
 */
import styles from './status_dot.module.css';

type BadgeStatus = 'online' | 'offline' | 'degraded' | 'pending' | 'unknown';
/**
 * The `Record` type makes a new status without a colour fail to compile.
 */
const STATUS_COLOURS: Record<BadgeStatus, string> = {
  online: 'var(--good-colour)',
  offline: 'var(--live-colour)',
  degraded: 'var(--amber-colour)',
  pending: 'var(--pending-colour)',
  unknown: 'var(--muted-text-colour)',
};

export const StatusDot = ({ status }: { status: BadgeStatus }) => (
  <i className={styles.dot} style={{ color: STATUS_COLOURS[status] }} />
);
