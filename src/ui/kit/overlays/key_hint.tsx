import styles from './dialog_cards.module.css';

/** Shows keyboard users a key and its action. */
export const KeyHint = ({ keyLabel, action }: { keyLabel: string; action: string }) => (
  <p className={styles.hint}>
    <kbd>{keyLabel}</kbd> {action}
  </p>
);
