import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './dialog_cards.module.css';

/** The round mark at the top of a dialog's card, in the colour of the card. */
export const IconBadge = ({ glyph }: { glyph: Glyph }) => (
  <div className={styles.badge}>
    <AppIcon glyph={glyph} size="50%" colour="#fff" />
  </div>
);
