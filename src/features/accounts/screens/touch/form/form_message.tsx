import { AnimatePresence, motion } from 'motion/react';
import { useRef } from 'react';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { AccountMessage } from '../../use_account_form.ts';
import styles from './form_message.module.css';

/** The form's success or error message. Its height is animated so that the content below does not jump. */
export function FormMessage({ message }: { message: AccountMessage | null }) {
  const room = useRef<HTMLDivElement>(null);
  return (
    <AnimatePresence initial={false}>
      {message && (
        <motion.div
          key={message.kind}
          ref={room}
          className={styles.room}
          role={message.kind === 'error' ? 'alert' : 'status'}
          initial={{ height: 0, opacity: 0 }}
          animate={{ height: 'auto', opacity: 1 }}
          exit={{ height: 0, opacity: 0 }}
          // It may open below the edge of the window.
          onAnimationComplete={() => room.current?.scrollIntoView?.({ block: 'nearest', behavior: 'smooth' })}
          transition={{ duration: 0.3, ease: EASE_OUT_CUBIC }}
        >
          <p className={`${styles.message} ${styles[message.kind]}`}>
            <AppIcon glyph={message.kind === 'error' ? 'error' : 'checkCircle'} size={20} />
            <span>{message.text}</span>
          </p>
        </motion.div>
      )}
    </AnimatePresence>
  );
}
