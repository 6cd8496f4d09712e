import { motion, useIsPresent } from 'motion/react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import type { SkipSegment } from '../intro_segments_service.ts';
import styles from './prompts.module.css';

const LABELS = {
  intro: 'playerControls.skipIntro',
  recap: 'playerControls.skipRecap',
  outro: 'playerControls.skipOutro',
} as const;
/** A seek that works removes the button. After this long it has failed, and the button works again. */
const SEEK_LIMIT_MS = 2000;
const HIDDEN = { opacity: 0, scale: 0.88, x: 4 };

export function SkipSegmentButton({ kind, onSkip }: { kind: SkipSegment['kind']; onSkip: () => void }) {
  const { t } = useTranslation();
  const isPresent = useIsPresent();
  const [isBusy, setIsBusy] = useState(false);
  useEffect(() => {
    if (!isBusy) return;
    const timer = setTimeout(() => setIsBusy(false), SEEK_LIMIT_MS);
    return () => clearTimeout(timer);
  }, [isBusy]);
  return (
    <motion.div
      className={styles.skip}
      inert={!isPresent}
      initial={HIDDEN}
      animate={{ opacity: 1, scale: 1, x: 0, transition: { duration: 0.32, ease: 'easeOut' } }}
      exit={{ ...HIDDEN, transition: { duration: 0.22 } }}
    >
      <ActionButton
        label={t(LABELS[kind])}
        icon="fastForward"
        variant="primary"
        busy={isBusy}
        autofocus
        onPress={() => {
          mediumHaptic();
          setIsBusy(true);
          onSkip();
        }}
      />
    </motion.div>
  );
}
