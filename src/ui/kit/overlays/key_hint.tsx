import styles from './dialog_cards.module.css';

/** For whoever has a keyboard: the key, and what it does here. */
export const KeyHint = ({ keyLabel, action }: { keyLabel: string; action: string }) => (
  <p className={styles.hint}>
    <kbd>{keyLabel}</kbd> {action}
  </p>
);
