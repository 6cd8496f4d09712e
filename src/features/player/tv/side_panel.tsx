import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import styles from './side_panel.module.css';
import { TvRoundButton } from './tv_round_button.tsx';

interface SidePanelProps {
  title: string;
  /** A small line above the title. */
  caption?: string;
  variant?: 'narrow' | 'wide' | 'leading' | 'centred';
  /** False if the content has a better place for the first focus than the close button. */
  focusesClose?: boolean;
  /** The content scrolls by itself and fills the panel. */
  hasOwnScroller?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of every panel of the film controls. A click beside it closes it. */
export function SidePanel(props: SidePanelProps) {
  const { t } = useTranslation();
  const {
    title,
    caption,
    variant = 'narrow',
    focusesClose = true,
    hasOwnScroller,
    onClose,
    children,
  } = props;
  return (
    <div
      className={styles.scrim}
      data-variant={variant}
      onPointerDown={({ target, currentTarget }) => target === currentTarget && onClose()}
    >
      <section className={styles.panel} role="dialog" aria-label={caption ?? title}>
        <header>
          <h2>
            {caption && <small>{caption}</small>}
            {title}
          </h2>
          <TvRoundButton
            glyph="close"
            label={t('common.close')}
            diameter={42}
            autofocus={focusesClose}
            onSelect={onClose}
          />
        </header>
        <div className={hasOwnScroller ? styles.filled : styles.body}>{children}</div>
      </section>
    </div>
  );
}
