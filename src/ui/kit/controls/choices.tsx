import type { KeyboardEvent, ReactNode } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import { consume, directionOf, isRightToLeft } from '../focus/remote_keys.ts';
import { selectionHaptic } from '../motion/haptics.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './choices.module.css';

/** A settings row: a title, an optional description, and a trailing value or chevron. */
export const OptionRow = ({
  label,
  detail,
  icon,
  iconColour,
  trailing,
  onPress,
  pressed,
  disabled = false,
  autofocus = false,
  focusNode,
}: {
  label: string;
  detail?: string | undefined;
  icon?: Glyph | undefined;
  iconColour?: string | undefined;
  trailing?: ReactNode;
  /** Without it the row is read-only. */
  onPress?: (() => void) | undefined;
  /** The state of a toggle row. */
  pressed?: boolean | undefined;
  disabled?: boolean;
  autofocus?: boolean | undefined;
  focusNode?: FocusNode | undefined;
}) => (
  <PressableSurface
    shape="list"
    cornerRadius={14}
    onTap={onPress}
    pressed={pressed}
    autofocus={autofocus}
    focusNode={focusNode}
  >
    {(focused) => (
      <div className={styles.row} data-focused={focused || undefined} data-disabled={disabled || undefined}>
        {icon && <AppIcon glyph={icon} size="1.4em" colour={focused ? undefined : iconColour} />}
        <span className={styles.text}>
          {label}
          {detail && <small>{detail}</small>}
        </span>
        {trailing}
      </div>
    )}
  </PressableSurface>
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
} & Omit<Parameters<typeof OptionRow>[0], 'trailing' | 'onPress' | 'pressed' | 'disabled'>) => (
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

/** With a remote, Left and Right change the value, and Up and Down move the focus away. */
export function ValueSlider({
  value,
  minimum = 0,
  maximum = 1,
  step = (maximum - minimum) / 20,
  onChange,
  label,
  valueText,
}: {
  value: number;
  minimum?: number;
  maximum?: number;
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
    const next = Math.min(maximum, Math.max(minimum, value + sign * step));
    if (next !== value) onChange(next);
    consume(event);
  };
  const filled = `${((value - minimum) / (maximum - minimum || 1)) * 100}%`;
  return (
    <input
      className={styles.slider}
      type="range"
      min={minimum}
      max={maximum}
      value={value}
      step={step}
      aria-label={label}
      aria-valuetext={valueText}
      style={{ '--filled': filled }}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      onKeyDown={handleKey}
    />
  );
}
