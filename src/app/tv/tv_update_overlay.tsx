import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import type { AppUpdateInfo } from '../update/app_update_checker.ts';
import styles from './tv_shell.module.css';

const SHOWN_MS = 20_000;

/** Announces each newer build once, on devices that install updates by a code instead of a store. */
export function TvUpdateOverlay() {
  const { t } = useTranslation();
  const { appUpdates } = useServices();
  const info = useNotifier(appUpdates, (updates) => updates.info);
  const [shown, setShown] = useState<AppUpdateInfo | null>(null);
  useEffect(() => {
    if (!info?.downloaderCode || info.required || info.storeUrl) return;
    if (appUpdates.isUpdatePromptDismissed(info.latestBuild)) return;
    appUpdates.dismissUpdatePrompt(info.latestBuild);
    setShown(info);
  }, [appUpdates, info]);
  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(() => setShown(null), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [shown]);
  return (
    shown && (
      <div className={styles.update} role="status">
        <strong>{t('update.availableTitle')}</strong>
        <p>{t('update.firetvHint', { code: shown.downloaderCode! })}</p>
      </div>
    )
  );
}
