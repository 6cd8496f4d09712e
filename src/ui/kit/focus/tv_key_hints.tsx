import { useEffect, useState } from 'react';
import styles from './tv_key_hints.module.css';

/** Both texts are already translated. */
export interface TvKeyHint {
  keyLabel: string;
  actionText: string;
}

const HIGHLIGHT_MS = 5000;

/** Explains the remote's keys. It is highlighted briefly whenever the hints change. */
export function TvKeyHintBar({ hints, background }: { hints: readonly TvKeyHint[]; background?: string }) {
  const shown = hints.map(({ keyLabel, actionText }) => `${keyLabel}|${actionText}`).join('/');
  return hints.length ? <Hints key={shown} hints={hints} background={background} /> : null;
}

function Hints({ hints, background }: { hints: readonly TvKeyHint[]; background: string | undefined }) {
  const [isHighlighted, setIsHighlighted] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsHighlighted(false), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <ul className={`${styles.bar} ${isHighlighted ? styles.highlighted : ''}`} style={{ background }}>
      {hints.map(({ keyLabel, actionText }) => (
        <li key={`${keyLabel} ${actionText}`}>
          <kbd>{keyLabel}</kbd>
          {actionText}
        </li>
      ))}
    </ul>
  );
}
