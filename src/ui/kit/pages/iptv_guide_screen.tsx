/*
 * Shows a guide of three numbered steps and a disclaimer inside a PageFrame, with its wording
 * taken from translation keys. PageFrame leaves out its back button on a television, so the page
 * adds a Close button of its own there; both end in the route's `close`.
 */
import { useTranslation } from 'react-i18next';
import { ActionButton } from '../controls/action_button.tsx';
import { useKit } from '../kit_services.ts';
import { useRoute } from '../navigation/route_context.ts';
import styles from './iptv_guide_screen.module.css';
import { PageFrame } from './page_frame.tsx';

/** Explains what a playlist is and where to get one. */
export function IptvGuideScreen() {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  // Called through an arrow below, so nothing that the button might hand to its handler reaches
  // `close`.
  const { close } = useRoute();
  return (
    <PageFrame title={t('iptvGuide.title')}>
      <div className={styles.guide}>
        <p>{t('iptvGuide.intro')}</p>
        <ol>
          <li>
            <h2>{t('iptvGuide.step1Title')}</h2>
            <p>{t('iptvGuide.step1Body')}</p>
          </li>
          <li>
            <h2>{t('iptvGuide.step2Title')}</h2>
            <p>{t('iptvGuide.step2Body')}</p>
          </li>
          <li>
            <h2>{t('iptvGuide.step3Title')}</h2>
            <p>{t('iptvGuide.step3Body')}</p>
          </li>
        </ol>
        <small>{t('iptvGuide.disclaimer')}</small>
        {isTvDevice && <ActionButton label={t('common.close')} onPress={() => close()} />}
      </div>
    </PageFrame>
  );
}
