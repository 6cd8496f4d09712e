/*
 * Lays out a channel-health view: a header with the title, playlist name and an optional action,
 * and the content below. TV devices get no back button, so `onBack` is not called from here on
 * them. Title and playlist name each take their text direction from their own letters.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import styles from './views.module.css';

export function ViewFrame({
  title,
  playlistName,
  onBack,
  action,
  children,
}: {
  title: string;
  playlistName: string;
  onBack: () => void;
  action?: ReactNode;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  return (
    <div className={styles.view}>
      <header>
        {!isTvDevice && <IconButton glyph="back" label={t('common.back')} onPress={onBack} />}
        <div className={styles.titles}>
          <h1 dir="auto">{title}</h1>
          <p dir="auto">{playlistName}</p>
        </div>
        {action}
      </header>
      {children}
    </div>
  );
}
