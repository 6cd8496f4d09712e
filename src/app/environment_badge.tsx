/*
 * Renders its children as they are and adds a badge with the environment's name after them, except
 * on a television and in production, whose name is null.
 */
import type { ReactNode } from 'react';
import type { EnvConfig } from './env_config.ts';
import styles from './environment_badge.module.css';

const NAMES = { production: null, preprod: 'Preprod', development: 'Development' };

/** Tells testers on a phone which servers they are on. */
export function EnvironmentBadge({
  environment,
  isTvDevice,
  children,
}: {
  environment: EnvConfig['environment'];
  isTvDevice: boolean;
  children: ReactNode;
}) {
  const name = isTvDevice ? null : NAMES[environment];
  return (
    <>
      {children}
      {name && <div className={`${styles.badge} ${styles[environment]}`}>{name}</div>}
    </>
  );
}
