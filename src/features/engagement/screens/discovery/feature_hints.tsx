import { AnimatePresence, motion } from 'motion/react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { EASE_IN_CUBIC, EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useEngagement } from '../../engagement_services.ts';
import { featureById, openFeatureDestination } from '../../services/feature_catalogue.ts';
import { type FeatureHintId, TV_HINT_MS } from '../../stores/feature_hints_store.ts';
import styles from './feature_hints.module.css';
import { FeatureIcon } from './feature_icon.tsx';
import { useClearOfFocus } from './use_clear_of_focus.ts';

const ENTER = { duration: 0.32, ease: EASE_OUT_CUBIC } as const;
const LEAVE = { duration: 0.32, ease: EASE_IN_CUBIC } as const;

/** The layer that shows the current hint above every page. Render it inside `ToastHost`. */
export function FeatureHints() {
  const { featureHints } = useEngagement();
  const hint = useNotifier(featureHints, (hints) => hints.current);
  const { navigator } = useKit();
  const isDialogOpen = useNotifier(navigator, ({ current }) => current.style?.isOpaque === false);
  // A hint that is asked for behind a dialog or sheet waits until that has closed.
  useEffect(() => (isDialogOpen ? undefined : featureHints.attachLayer()), [featureHints, isDialogOpen]);
  return <AnimatePresence>{hint && <FeatureHint key={hint.id} {...hint} />}</AnimatePresence>;
}

function FeatureHint({ id, show }: { id: FeatureHintId; show: (() => void) | undefined }) {
  const { t } = useTranslation();
  const services = useEngagement();
  const feature = featureById(id);
  const { navigator } = useKit();
  // The hint steps aside for whatever is opened after it, so that it covers nobody's controls.
  const [ownRoute] = useState(navigator.current.id);
  const isCovered = useNotifier(navigator, ({ current }) => current.id > ownRoute);
  const { card, isRaised } = useClearOfFocus(services.device.isTvDevice);
  const dismiss = () => services.featureHints.dismissFeatureHint();
  const open = () => {
    dismiss();
    if (show) show();
    else openFeatureDestination(services, feature);
  };
  return (
    <motion.aside
      ref={card}
      className={styles.hint}
      aria-label={t(`hints.${id}.title`)}
      data-covered={isCovered || undefined}
      data-raised={isRaised || undefined}
      data-id={id}
      aria-live="polite"
      initial={{ opacity: 0, y: '15%' }}
      animate={{ opacity: 1, y: 0, transition: ENTER }}
      exit={{ opacity: 0, pointerEvents: 'none', transition: LEAVE }}
    >
      <FeatureIcon feature={{ ...feature, colour: 'var(--light-accent-colour)' }} />
      <div>
        <strong>{t(`hints.${id}.title`)}</strong>
        <p>{t(`hints.${id}.body`)}</p>
      </div>
      {services.device.isTvDevice ? (
        <HintCountdownBar />
      ) : (
        <footer>
          <button type="button" onClick={dismiss}>
            {t('hints.gotIt')}
          </button>
          <button type="button" className={styles.open} onClick={open}>
            {t('hints.open')}
          </button>
        </footer>
      )}
    </motion.aside>
  );
}

const HintCountdownBar = () => (
  <i className={styles.countdown} style={{ animationDuration: `${TV_HINT_MS}ms` }} data-moves />
);
