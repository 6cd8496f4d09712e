import type { ReactNode } from 'react';
import { type RowContent, RowFace } from '../controls/rows.tsx';
import type { FocusNode } from '../focus/focus_node.ts';
import { TvFocusList } from '../focus/tv_focus_list.tsx';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { tvTextStyle } from '../theme/tv_text_style.ts';
import { TvEnsureVisible } from './tv_ensure_visible.tsx';
import styles from './tv_rows.module.css';

interface FocusableProps {
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  onActivate?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
}
interface ButtonProps extends FocusableProps {
  label: string;
  height?: number;
  fontSize?: number;
}

/** The settings row of screens that are laid out for the remote alone. It looks like `OptionRow`. */
export const TvOptionRow = ({
  focusNode,
  autofocus,
  onActivate,
  onLongPress,
  ...content
}: RowContent & FocusableProps) => (
  <TvEnsureVisible>
    <TvFocusable
      variant="row"
      focusNode={focusNode}
      autofocus={autofocus}
      onActivate={onActivate}
      onLongPress={onLongPress}
    >
      {(focused) => <RowFace {...content} focused={focused} />}
    </TvFocusable>
  </TvEnsureVisible>
);

/** A row that only tells something. The focus passes it by. */
export const TvInfoLine = (content: RowContent) => <RowFace {...content} readOnly />;

/** A part of a television's settings panel. Its rows and lists have the same gaps everywhere. */
export const TvRowGroup = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className={styles.group}>
    {title && <h2>{title}</h2>}
    {children}
  </section>
);

/** Rows below each other that the remote moves through. */
export const TvRowList = ({ firstIndex = 0, children }: { firstIndex?: number; children: ReactNode }) => (
  <TvFocusList axis="vertical" firstIndex={firstIndex} className={styles.rows}>
    {children}
  </TvFocusList>
);

export const TvPillButton = ({
  label,
  destructive = false,
  height = 52,
  fontSize = 19,
  ...focusable
}: ButtonProps & { destructive?: boolean }) => (
  <TvEnsureVisible>
    <TvFocusable variant="button" {...focusable}>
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
}: ButtonProps & {
  selected: boolean;
  /** The label's language, if it differs from the page's. */
  language?: string | undefined;
  /** Has a border instead of a fill while it is neither focused nor selected. */
  outlined?: boolean;
  /** Shown smaller, after the label. */
  count?: string | number | undefined;
}) => (
  <TvEnsureVisible>
    <TvFocusable variant="button" pressed={selected} {...focusable}>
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
