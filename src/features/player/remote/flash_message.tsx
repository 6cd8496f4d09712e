import styles from './flash_message.module.css';

/** What a key has just changed. Whoever shows it takes it away again. */
export const FlashMessage = ({ text }: { text: string }) => (
  <p className={styles.message} role="status">
    {text}
  </p>
);
