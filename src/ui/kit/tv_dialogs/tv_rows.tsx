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

/** A line with something to choose or change, and what it is set to. */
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
  /** At both sides. */
  inset?: number;
}) => (
  <TvEnsureVisible>
    <TvFocusable look="row" cornerRadius={14} {...focusable}>
      {(focused) => (
        <div
          className={styles.option}
          data-look={focused ? 'focused' : undefined}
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
    <TvFocusable look="button" cornerRadius={14} {...focusable}>
      {(focused) => (
        <div
          className={styles.pill}
          data-look={focused ? 'focused' : undefined}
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
  height = 40,
  fontSize = 17,
  ...focusable
}: Omit<RowProps, 'destructive'> & {
  selected: boolean;
  /** Of the label, where it is not that of the page. */
  language?: string | undefined;
}) => (
  <TvEnsureVisible>
    <TvFocusable look="button" cornerRadius={height / 2} {...focusable}>
      {(focused) => (
        <span
          className={styles.chip}
          lang={language}
          dir="auto"
          data-look={focused ? 'focused' : selected ? 'selected' : undefined}
          style={{
            ...tvTextStyle({ size: fontSize, weight: 600, tabularFigures: true }),
            color: undefined,
            height: tvScaled(height),
          }}
        >
          {label}
        </span>
      )}
    </TvFocusable>
  </TvEnsureVisible>
);
