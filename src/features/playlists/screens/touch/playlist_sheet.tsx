import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './playlist_sheet.module.css';

/** The frame of all sheets about playlists, for `showAdaptiveSheet`. */
export function PlaylistSheet({
  glyph,
  title,
  subtitle,
  footer,
  children,
}: {
  glyph: Glyph;
  title: string;
  subtitle: string;
  /** Stays visible below the scrolling content. */
  footer?: ReactNode;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <SheetSurface label={title}>
      <header className={styles.header}>
        <span className={styles.badge}>
          <AppIcon glyph={glyph} size={22} />
        </span>
        <div className={styles.text}>
          <h2>{title}</h2>
          <p>{subtitle}</p>
        </div>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
      </header>
      <div className={styles.content}>{children}</div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </SheetSurface>
  );
}
