import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '../controls/icon_button.tsx';
import { useKit } from '../kit_services.ts';
import { useRoute } from '../navigation/route_context.ts';
import styles from './page_frame.module.css';

/** A pushed page with a title, scrolling content and, except on a television, a back button. */
export function PageFrame({
  title,
  trailing,
  isFlush = false,
  isBare = false,
  children,
}: {
  title: string;
  /** Buttons at the end of the title's line. */
  trailing?: ReactNode;
  /** Removes the side padding, for full-width rows. */
  isFlush?: boolean;
  /** Removes all padding, for content that scrolls by itself. */
  isBare?: boolean;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { close } = useRoute();
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        {!isTvDevice && <IconButton glyph="back" label={t('common.back')} onPress={() => close()} />}
        <h1 dir="auto">{title}</h1>
        {trailing}
      </header>
      <main className={isBare ? undefined : `${styles.content} ${isFlush ? styles.flush : ''}`}>
        {children}
      </main>
    </div>
  );
}
