import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { type FocusNode, useFocusNode, useHasFocus } from './focus_node.ts';
import styles from './tv_key_hints.module.css';

/** Both texts are already translated. */
export interface TvKeyHint {
  keyLabel: string;
  actionText: string;
}

const HIGHLIGHT_MS = 5000;

type Hints = readonly TvKeyHint[];

const textOf = (hints: Hints) =>
  hints.map(({ keyLabel, actionText }) => `${keyLabel}|${actionText}`).join('/');

/** Explains the remote's keys. It is highlighted briefly whenever the hints change. */
export const TvKeyHintBar = ({ hints, background }: { hints: Hints; background?: string }) =>
  hints.length > 0 && <HintList key={textOf(hints)} hints={hints} background={background} />;

function HintList({ hints, background }: { hints: Hints; background: string | undefined }) {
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

const ShowHints = createContext<(hints: Hints | null) => void>(() => {});

/**
 * A television page above its key hints. They have a line of their own, so they never cover the page, and are
 * seen only while the page has the focus.
 */
export function TvHintedPage({
  hints,
  className = '',
  children,
}: {
  /** Shown while no part of the page gives others. Without them the page is as high as the screen. */
  hints: Hints | undefined;
  className?: string | undefined;
  children: ReactNode;
}) {
  const [hintsOfPart, showHints] = useState<Hints | null>(null);
  return (
    <ShowHints value={showHints}>
      <div className={styles.page}>
        <div className={`${styles.content} ${className}`}>{children}</div>
        {hints && (
          <footer>
            <TvKeyHintBar hints={hintsOfPart ?? hints} />
          </footer>
        )}
      </div>
    </ShowHints>
  );
}

/** While the node has the focus, the `TvHintedPage` around it shows these hints in place of its own. */
export function useKeyHints(node: FocusNode, hints: Hints) {
  const show = use(ShowHints);
  const hasFocus = useHasFocus(node);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the hints are compared by their texts
  useEffect(() => {
    if (!hasFocus) return;
    show(hints);
    return () => show(null);
  }, [show, hasFocus, textOf(hints)]);
}

/** Gives the part of a page that it surrounds key hints of its own. */
export function TvKeyHintArea({ hints, children }: { hints: Hints; children: ReactNode }) {
  const node = useFocusNode();
  useKeyHints(node, hints);
  return (
    <div ref={node.attach} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
