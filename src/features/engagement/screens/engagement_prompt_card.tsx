import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvQrTile } from '#kit/tv_dialogs/tv_qr_tile.tsx';
import type { EngagementPrompt } from '../stores/engagement_prompt_store.ts';
import styles from './engagement_prompt_card.module.css';

const VARIANTS = {
  soloDev: { texts: 'soloDev', icon: 'developerNote', main: '#7b5bff', deep: '#4731b8', light: '#b8a8ff' },
  appStoreRating: { texts: 'rating', icon: 'star', main: '#ffb547', deep: '#d97706', light: '#ffd89c' },
  discordFeedback: { texts: 'discord', icon: 'chat', main: '#5865f2', deep: '#3b47c8', light: '#a5adff' },
} as const;

/** The remote cannot reach a card above the pages, so a television shows the link as a QR code. */
export function EngagementPromptCard({
  prompt: { variant, ctaUrl },
  onAction,
  onLater,
}: {
  prompt: EngagementPrompt;
  onAction: () => void;
  onLater: () => void;
}) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { texts, icon, main, deep, light } = VARIANTS[variant];
  return (
    <aside
      className={styles.card}
      style={{ '--main': main, '--deep': deep, '--light': light }}
      aria-label={t(`engagement.${texts}.title`)}
    >
      <header>
        <span>
          <AppIcon glyph={icon} size={24} />
        </span>
        <strong>{t(`engagement.${texts}.title`)}</strong>
      </header>
      <p>{t(`engagement.${texts}.subtitle`)}</p>
      <footer>
        {isTvDevice ? (
          ctaUrl && <TvQrTile text={ctaUrl} size={96} />
        ) : (
          <>
            <button type="button" onClick={onLater}>
              {t('engagement.later')}
            </button>
            {texts !== 'soloDev' && (
              <button type="button" className={styles.action} onClick={onAction}>
                {t(`engagement.${texts}.cta`)}
              </button>
            )}
          </>
        )}
      </footer>
    </aside>
  );
}
