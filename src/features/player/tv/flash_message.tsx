import styles from './flash_message.module.css';

/** A brief message about what a key just changed. The caller removes it. */
export const FlashMessage = ({ text, isRaised = false }: { text: string; isRaised?: boolean }) => (
  <p className={styles.message} role="status" data-raised={isRaised || undefined}>
    {text}
  </p>
);
