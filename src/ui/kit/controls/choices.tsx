import type { KeyboardEvent } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import { consume, directionOf, isRightToLeft } from '../focus/remote_keys.ts';
import { selectionHaptic } from '../motion/haptics.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './choices.module.css';
import { type RowContent, RowFace } from './rows.tsx';

interface OptionRowProps extends RowContent {
  /** Without it the row is read-only. */
  onPress?: (() => void) | undefined;
  /** The state of a toggle row. */
  pressed?: boolean | undefined;
  /** Announces the row as one of several, of which one is chosen. */
  isChoice?: boolean;
  disabled?: boolean;
  autofocus?: boolean | undefined;
  focusNode?: FocusNode | undefined;
}

/** The settings row, for touch and remote alike. In a `RowGroup` it shares a surface with its neighbours. */
export const OptionRow = ({
  onPress,
  pressed,
  isChoice = false,
  disabled = false,
  autofocus = false,
  focusNode,
  ...content
}: OptionRowProps) => (
  <PressableSurface
    shape="list"
    cornerRadius={14}
    onTap={onPress}
    pressed={pressed}
    isChoice={isChoice}
    autofocus={autofocus}
    focusNode={focusNode}
  >
    {(focused) => <RowFace {...content} focused={focused} disabled={disabled} />}
  </PressableSurface>
);

/** One of several values, of which one is chosen. Tapping the chosen one does nothing. */
export const ChoiceRow = ({
  chosen,
  onChoose,
  ...row
}: {
  chosen: boolean;
  /** Undefined disables the row. */
  onChoose: (() => void) | undefined;
} & Omit<OptionRowProps, 'trailing' | 'onPress' | 'pressed' | 'isChoice' | 'disabled'>) => (
  <OptionRow
    {...row}
    isChoice
    pressed={chosen}
    disabled={!onChoose}
    onPress={
      onChoose &&
      (() => {
        if (chosen) return;
        selectionHaptic();
        onChoose();
      })
    }
    trailing={
      <i className={styles.choice} data-on={chosen || undefined}>
        <AppIcon glyph="check" size="0.75em" />
      </i>
    }
  />
);

/** Only draws the switch. The surrounding row handles presses. */
export const SwitchMark = ({ on }: { on: boolean }) => (
  <i className={styles.switch} data-on={on || undefined} />
);

export const SwitchRow = ({
  value,
  onChange,
  ...row
}: {
  value: boolean;
  /** Undefined disables the switch. */
  onChange: ((value: boolean) => void) | undefined;
} & Omit<OptionRowProps, 'trailing' | 'onPress' | 'pressed' | 'isChoice' | 'disabled'>) => (
  <OptionRow
    {...row}
    pressed={value}
    disabled={!onChange}
    onPress={
      onChange &&
      (() => {
        selectionHaptic();
        onChange(!value);
      })
    }
    trailing={<SwitchMark on={value} />}
  />
);

/** A row of options, one of them selected. */
export const SegmentedControl = <Value extends string | number>({
  options,
  value,
  onChange,
  label,
}: {
  options: readonly { value: Value; label: string; icon?: Glyph }[];
  value: Value;
  onChange: (value: Value) => void;
  /** The group's accessible name. */
  label: string;
}) => (
  // biome-ignore lint/a11y/useSemanticElements: a <fieldset> cannot be laid out as a row everywhere
  <div className={styles.segments} role="group" aria-label={label}>
    {options.map((option) => (
      <PressableSurface
        key={option.value}
        shape="button"
        showRing={false}
        cornerRadius={11}
        pressed={option.value === value}
        onTap={() => {
          if (option.value === value) return;
          selectionHaptic();
          onChange(option.value);
        }}
      >
        {(focused) => (
          <span
            className={styles.segment}
            data-variant={focused ? 'focused' : option.value === value ? 'selected' : undefined}
          >
            {option.icon && <AppIcon glyph={option.icon} size="1.3em" />}
            {option.label}
          </span>
        )}
      </PressableSurface>
    ))}
  </div>
);

/**
 * Chooses a value from 0 to 1. With a remote, Left and Right change it, and Up and Down move the focus away.
 */
export function ValueSlider({
  value,
  step = 0.05,
  onChange,
  label,
  valueText,
}: {
  value: number;
  step?: number;
  onChange: (value: number) => void;
  label: string;
  /** Screen readers announce this instead of the number. */
  valueText?: string | undefined;
}) {
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    const direction = directionOf(event.key);
    if (!direction) return;
    // The browser would otherwise change the value on Up and Down too.
    if (direction === 'up' || direction === 'down') return event.preventDefault();
    const sign = (direction === 'right') === isRightToLeft(event.currentTarget) ? -1 : 1;
    const next = Math.min(1, Math.max(0, value + sign * step));
    if (next !== value) onChange(next);
    consume(event);
  };
  return (
    <input
      className={styles.slider}
      type="range"
      min={0}
      max={1}
      value={value}
      step={step}
      aria-label={label}
      aria-valuetext={valueText}
      style={{ '--filled': `${value * 100}%` }}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      onKeyDown={handleKey}
    />
  );
}
