import styles from './flash_message.module.css';

/** A brief message about what a key just changed. The caller removes it. */
export const FlashMessage = ({ text }: { text: string }) => (
  <p className={styles.message} role="status">
    {text}
  </p>
);
