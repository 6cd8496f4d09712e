import type { ReactNode } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { tvTextStyle } from '../theme/text_styles.ts';
import { TvEnsureVisible } from './tv_ensure_visible.tsx';
import styles from './tv_rows.module.css';

interface RowProps {
  label: string;
  destructive?: boolean;
  height?: number;
  fontSize?: number;
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  onActivate?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
}

/** A settings row with its current value. */
export const TvOptionRow = ({
  label,
  value,
  trailing,
  isValueMuted = false,
  destructive = false,
  height = 56,
  fontSize = 18,
  inset = 20,
  ...focusable
}: RowProps & {
  value?: string | undefined;
  /** In place of the value. */
  trailing?: ((focused: boolean) => ReactNode) | undefined;
  isValueMuted?: boolean;
  /** Horizontal padding. */
  inset?: number;
}) => (
  <TvEnsureVisible>
    <TvFocusable variant="row" cornerRadius={14} {...focusable}>
      {(focused) => (
        <div
          className={styles.option}
          data-variant={focused ? 'focused' : undefined}
          data-destructive={destructive || undefined}
          style={{
            ...tvTextStyle({ size: fontSize, weight: focused ? 700 : 400 }),
            color: undefined,
            height: tvScaled(height),
            paddingInline: tvScaled(inset),
          }}
        >
          <span className={styles.label}>{label}</span>
          {trailing
            ? trailing(focused)
            : value && <span className={isValueMuted ? styles.muted : styles.value}>{value}</span>}
        </div>
      )}
    </TvFocusable>
  </TvEnsureVisible>
);

export const TvPillButton = ({
  label,
  destructive = false,
  height = 52,
  fontSize = 19,
  ...focusable
}: RowProps) => (
  <TvEnsureVisible>
    <TvFocusable variant="button" cornerRadius={14} {...focusable}>
      {(focused) => (
        <div
          className={styles.pill}
          data-variant={focused ? 'focused' : undefined}
          data-destructive={destructive || undefined}
          style={{
            ...tvTextStyle({ size: fontSize, weight: 700 }),
            color: undefined,
            height: tvScaled(height),
          }}
        >
          {label}
        </div>
      )}
    </TvFocusable>
  </TvEnsureVisible>
);

/** One of a few values that stand side by side. */
export const TvChoiceChip = ({
  label,
  selected,
  language,
  outlined = false,
  count,
  height = 40,
  fontSize = 17,
  ...focusable
}: Omit<RowProps, 'destructive'> & {
  selected: boolean;
  /** The label's language, if it differs from the page's. */
  language?: string | undefined;
  /** Has a border instead of a fill while it is neither focused nor selected. */
  outlined?: boolean;
  /** Shown smaller, after the label. */
  count?: string | number | undefined;
}) => (
  <TvEnsureVisible>
    <TvFocusable variant="button" cornerRadius={height / 2} pressed={selected} {...focusable}>
      {(focused) => (
        <span
          className={styles.chip}
          lang={language}
          dir="auto"
          data-variant={focused ? 'focused' : selected ? 'selected' : outlined ? 'outlined' : undefined}
          style={{
            ...tvTextStyle({ size: fontSize, weight: 600, tabularFigures: true }),
            color: undefined,
            height: tvScaled(height),
          }}
        >
          {label}
          {count !== undefined && <small>{count}</small>}
        </span>
      )}
    </TvFocusable>
  </TvEnsureVisible>
);
