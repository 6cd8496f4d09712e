/*
 * Provides the panels that stand where content is empty, failed, offline or stalled.
 * LoadFailedPanel and OfflineEmptyState only choose texts and actions and leave the layout to
 * EmptyState. PlayerStallPanel and ErrorBox have their own markup with the role `alert`, so that
 * screen readers announce them when they appear.
 */
import { useTranslation } from 'react-i18next';
import { ActionButton } from '../controls/action_button.tsx';
import { useKit } from '../kit_services.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './panels.module.css';

/**
 * The label is also the React key, so it must be unique within a panel. Unlike on a NoticePage,
 * the first action gets no autofocus unless it asks for it.
 */
export interface PanelAction {
  label: string;
  onPress: (() => void) | undefined;
  autofocus?: boolean;
}

/** Explains why a list is empty and offers actions. The first action is the primary one. */
export const EmptyState = ({
  glyph,
  title,
  text,
  actions = [],
}: {
  glyph: Glyph;
  title?: string | undefined;
  text?: string | undefined;
  /**
   * With none, the row of buttons is left out.
   */
  actions?: readonly PanelAction[];
}) => (
  <div className={styles.panel}>
    <AppIcon glyph={glyph} size={tvScaled(48)} colour="var(--veil-30)" />
    {title && <h2>{title}</h2>}
    {text && <p>{text}</p>}
    {actions.length > 0 && (
      <div className={styles.actions}>
        {actions.map((action, index) => (
          <ActionButton key={action.label} variant={index === 0 ? 'primary' : 'secondary'} {...action} />
        ))}
      </div>
    )}
  </div>
);

/**
 * Passes no title, so the panel has no heading, and its single action is the primary one.
 */
export function LoadFailedPanel({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      glyph="loadFailed"
      text={t('common.loadFailedTitle')}
      actions={[{ label: t('common.retry'), onPress: onRetry }]}
    />
  );
}

/** Without a connection there is nothing to load, but what was downloaded can be watched. */
export function OfflineEmptyState({
  onRetry,
  onViewDownloads,
}: {
  onRetry: () => void;
  /** Opens the downloads. Pass it only if a download is complete. Televisions have none. */
  onViewDownloads?: (() => void) | undefined;
}) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  // Decides both the text and the buttons, so the two cannot disagree. If true, the downloads come
  // first and are primary, with the retry secondary; if not, the retry moves up to index 0 and
  // becomes primary.
  const hasDownloads = !!onViewDownloads && !isTvDevice;
  return (
    <EmptyState
      glyph="offline"
      title={t('offline.emptyStateTitle')}
      text={t(hasDownloads ? 'offline.emptyStateBodyWithDownloads' : 'offline.emptyStateBody')}
      actions={[
        ...(hasDownloads ? [{ label: t('offline.viewMyDownloads'), onPress: onViewDownloads }] : []),
        { label: t('offline.retry'), onPress: onRetry },
      ]}
    />
  );
}

/** Shown over a player whose stream has stalled. */
export function PlayerStallPanel({
  onRetry,
  onClose,
  name,
  message,
}: {
  /**
   * Belongs to the second button, which is nevertheless the primary one and takes the focus, so
   * confirming at once retries instead of closing.
   */
  onRetry: () => void;
  onClose: () => void;
  /** What has stopped. */
  name?: string;
  /**
   * Only a missing value is replaced by the translated default; an empty string is shown as it is.
   */
  message?: string;
}) {
  const { t } = useTranslation();
  return (
    <div className={styles.stall}>
      <section role="alert">
        <AppIcon glyph="error" size={tvScaled(48)} colour="var(--error-colour)" />
        <h2 dir="auto">{name ?? t('playerStall.title')}</h2>
        <p>{message ?? t('playerStall.message')}</p>
        <div className={styles.pair}>
          <ActionButton label={t('playerStall.close')} onPress={onClose} />
          <ActionButton label={t('playerStall.retry')} onPress={onRetry} variant="primary" autofocus />
        </div>
      </section>
    </div>
  );
}

/**
 * The icon is sized in `em`, so it grows with the text beside it.
 */
export const ErrorBox = ({ text }: { text: string }) => (
  <div className={styles.error} role="alert">
    <AppIcon glyph="error" size="1.4em" colour="var(--error-colour)" />
    {text}
  </div>
);
