import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './about_panel.module.css';
import page from './page.module.css';

export function AboutPanel() {
  const { t } = useTranslation();
  const version = useKit().device.appVersionString?.split('+')[0];
  return (
    <section className={styles.card}>
      <h2>
        <AppIcon glyph="about" size={22} colour="var(--light-accent-colour)" />
        {t('common.about')}
      </h2>
      <p className={styles.version}>
        <AppIcon glyph="update" size={22} colour="#ffffff99" />
        <span>{t('common.version')}</span>
        <small className={page.note}>{version}</small>
      </p>
      <p className={page.note}>{t('common.tmdbAttribution')}</p>
    </section>
  );
}
