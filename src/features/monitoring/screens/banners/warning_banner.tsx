/*
 * Draws an alert that slides and fades in and out, and the area that such alerts share.
 * `AnimatePresence` keeps a leaving alert in the document until its exit has finished, so callers
 * should keep `WarningBanner` mounted and switch `isShown` instead of leaving it out.
 */
import { AnimatePresence, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './warning_banner.module.css';

/** Places the banners over the top of every page. */
export const BannerArea = ({ children }: { children: ReactNode }) => (
  <div className={styles.area}>{children}</div>
);

export const WarningBanner = ({
  isShown,
  glyph,
  title,
  body,
  children,
}: {
  isShown: boolean;
  glyph: Glyph;
  title: string;
  body: string;
  children?: ReactNode;
}) => (
  <AnimatePresence>
    {isShown && (
      <motion.div
        role="alert"
        className={styles.banner}
        initial={{ opacity: 0, y: '-20%' }}
        animate={{ opacity: 1, y: 0 }}
        exit={{ opacity: 0, y: '-20%' }}
        transition={{ duration: 0.32 }}
      >
        <AppIcon glyph={glyph} size="1.7em" colour="var(--warning-colour)" />
        <div>
          <h2>{title}</h2>
          <p>{body}</p>
          {children}
        </div>
      </motion.div>
    )}
  </AnimatePresence>
);
