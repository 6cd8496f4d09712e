import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { NoticePage } from '#kit/pages/notice_page.tsx';
import { useServices } from '../services.ts';
import type { AppUpdateInfo } from './app_update_checker.ts';
import styles from './update.module.css';

/** Replaces the whole application until it is updated. */
export function RequiredUpdateScreen({ info }: { info: AppUpdateInfo }) {
  const { t } = useTranslation();
  const { platform } = useServices();
  const { storeUrl, downloaderCode } = info;
  const update = {
    label: t('update.updateNow'),
    onPress: () => void platform.device.openOutside(storeUrl!).catch(ignoreExpectedFailure),
  };
  return (
    <NoticePage
      glyph="update"
      title={t('update.requiredTitle')}
      text={t('update.requiredBody')}
      actions={storeUrl ? [update] : []}
    >
      {!storeUrl && downloaderCode && (
        <div className={styles.downloader}>
          <span>{t('update.firetvHint', { code: downloaderCode })}</span>
          <b>{downloaderCode}</b>
        </div>
      )}
    </NoticePage>
  );
}
