/*
 * A sheet for longer reading: the header stays put while the content below it scrolls. The height
 * limit is a share of the window less a fixed margin, so a factor of 0.5 gives `calc(50dvh -
 * 28px)`. The surface around it decides whether a drag handle is needed.
 */
import type { ReactNode } from 'react';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './info_sheet.module.css';
import { SheetSurface } from './sheet_panel.tsx';

/** Something to read, scrolling under a fixed header, for `showAdaptiveSheet`. */
export const InfoSheet = ({
  icon,
  accent,
  title,
  subtitle,
  heightFactor,
  children,
}: {
  icon: Glyph;
  /**
   * Any CSS colour. It is published as `--accent`, so descendants can use it without a prop.
   */
  accent: string;
  title: string;
  subtitle: string;
  /** The largest share of the screen's height. */
  heightFactor: number;
  children: ReactNode;
}) => (
  <SheetSurface label={title}>
    <div
      className={styles.sheet}
      style={{ '--accent': accent, maxHeight: `calc(${heightFactor * 100}dvh - 28px)` }}
    >
      <header>
        <span>
          <AppIcon glyph={icon} size={24} />
        </span>
        <div>
          <h2>{title}</h2>
          <p>{subtitle}</p>
        </div>
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll it */}
      <div className={styles.content} tabIndex={0}>
        {children}
      </div>
    </div>
  </SheetSurface>
);

/**
 * Belongs inside `InfoSheet`, because its icon takes its colour from the `--accent` set there.
 */
export const InfoSheetNote = ({ icon, text }: { icon: Glyph; text: string }) => (
  <p className={styles.note}>
    <AppIcon glyph={icon} size={20} colour="var(--accent)" />
    {text}
  </p>
);
