import { useTranslation } from 'react-i18next';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './add_playlist_screen.module.css';

/** Offers to paste the provider's message from the clipboard. */
export function PastePlaylistLinkCard({
  onPaste,
  infoText,
}: {
  /** Undefined while pasting is disabled. */
  onPaste: (() => void) | undefined;
  /** Describes what was found in the pasted text. */
  infoText: string | null;
}) {
  const { t } = useTranslation();
  const paste = () => {
    selectionHaptic();
    onPaste?.();
  };
  return (
    <section className={styles.paste}>
      <AppIcon glyph="paste" size={24} colour="var(--light-accent-colour)" />
      <div>
        <h2>{t('addPlaylist.pasteTitle')}</h2>
        <p>{t('addPlaylist.pasteBody')}</p>
      </div>
      <button type="button" disabled={!onPaste} onClick={paste}>
        {t('addPlaylist.pasteButton')}
      </button>
      {infoText && (
        <p className={styles.found} role="status">
          <AppIcon glyph="checkCircle" size={18} />
          {infoText}
        </p>
      )}
    </section>
  );
}
