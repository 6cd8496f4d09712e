import { AnimatePresence, motion } from 'motion/react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import styles from './update.module.css';

/** Offers an optional update below the phone's header. */
export function UpdateBanner({ isEnabled }: { isEnabled: boolean }) {
  const { t } = useTranslation();
  const { appUpdates, platform } = useServices();
  const offered = useNotifier(appUpdates, ({ info }) =>
    info && !info.required && info.storeUrl && !appUpdates.isUpdatePromptDismissed(info.latestBuild)
      ? info
      : null,
  );
  const dismiss = () => offered && appUpdates.dismissUpdatePrompt(offered.latestBuild);
  const update = () => {
    void platform.device.openOutside(offered!.storeUrl!).catch(ignoreExpectedFailure);
    dismiss();
  };
  return (
    <AnimatePresence initial={false}>
      {isEnabled && offered && (
        <motion.aside
          className={styles.banner}
          initial={{ height: 0 }}
          animate={{ height: 'auto' }}
          exit={{ height: 0 }}
          transition={{ duration: 0.25, ease: EASE_OUT_CUBIC }}
        >
          <div>
            <AppIcon glyph="update" size={22} colour="var(--accent-colour)" />
            <span>{t('update.availableTitle')}</span>
            <button type="button" className={styles.now} onClick={update}>
              {t('update.updateNow')}
            </button>
            <button type="button" aria-label={t('common.close')} onClick={dismiss}>
              <AppIcon glyph="close" size={20} colour="#ffffff8c" />
            </button>
          </div>
        </motion.aside>
      )}
    </AnimatePresence>
  );
}
