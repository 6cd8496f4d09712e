import { useId, useState } from 'react';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useHasFocus } from '#kit/focus/focus_node.ts';
import { isTvActivateKey, stepAlong } from '#kit/focus/remote_keys.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './key_row.module.css';

export interface RemoteKey {
  readonly id: string;
  readonly glyph: Glyph;
  readonly label: string;
  readonly isEnabled?: boolean;
  readonly isPrimary?: boolean;
  /** The highlight starts on this button if it is enabled. */
  readonly isFirst?: boolean;
  /** Starts a new group of buttons. */
  readonly opensGroup?: boolean;
  readonly press: () => void;
}

interface KeyRowProps {
  keys: readonly RemoteKey[];
  node: FocusNode;
  isCompact: boolean;
  onUp: () => void;
}

/**
 * The whole row is one focus stop with its own highlight, so the focus survives when buttons appear,
 * disappear or are disabled.
 */
export function KeyRow({ keys, node, isCompact, onUp }: KeyRowProps) {
  const id = useId();
  const hasFocus = useHasFocus(node);
  const first = keys.find(({ isFirst }) => isFirst)?.id;
  const [chosen, setChosen] = useState({ id: first, first });
  // When the starting button changes, as it does for a replay, the highlight moves back to it.
  const wanted = chosen.first === first ? chosen.id : first;
  const usable = keys.filter(({ isEnabled = true }) => isEnabled);
  const current =
    usable.find((key) => key.id === wanted) ?? usable.find((key) => key.id === first) ?? usable[0];
  const press = (key: RemoteKey) => {
    selectionHaptic();
    setChosen({ id: key.id, first });
    key.press();
  };
  return (
    <TvKeyHandler
      className={styles.place}
      onKey={(event) => {
        const step = stepAlong('horizontal', event);
        if (step) {
          const next = usable[usable.indexOf(current!) + step];
          if (next) setChosen({ id: next.id, first });
        } else if (event.key === 'ArrowUp') onUp();
        else if (isTvActivateKey(event.key)) {
          if (current && !event.repeat) press(current);
        } else return event.key === 'ArrowDown';
        return true;
      }}
    >
      <div
        ref={node.attach}
        className={styles.row}
        data-compact={isCompact || undefined}
        role="toolbar"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it has the focus for its buttons
        tabIndex={0}
        data-autofocus
        aria-activedescendant={current && `${id}${current.id}`}
      >
        {keys.map((key) => (
          <button
            key={key.id}
            id={`${id}${key.id}`}
            type="button"
            tabIndex={-1}
            className={styles.key}
            aria-disabled={key.isEnabled === false || undefined}
            data-focused={(hasFocus && key === current) || undefined}
            data-primary={key.isPrimary || undefined}
            data-opens-group={key.opensGroup || undefined}
            aria-label={isCompact ? key.label : undefined}
            // The focus stays on the row when a button is clicked.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => key.isEnabled !== false && press(key)}
          >
            <AppIcon
              glyph={key.glyph}
              size={tvScaled(key.isPrimary ? 28 : 24)}
              // These two point along the channel strip, which follows the reading direction.
              mirrored={key.glyph === 'next' || key.glyph === 'previous'}
            />
            {!isCompact && <span>{key.label}</span>}
          </button>
        ))}
      </div>
    </TvKeyHandler>
  );
}
