/*
 * Builds the main and secondary form buttons on one shared `FormButton`, which differs only in
 * variant and content. The remote's OK arrives through `useOkPress` and a click through `onClick`,
 * and both lead to `onPressed`. The main button takes its disabled look from a missing
 * `onPressed`, so look and behaviour can't disagree.
 */
import type { ReactNode } from 'react';
import { type FocusNode, useFocusNode } from '../focus/focus_node.ts';
import { useOkPress } from '../focus/ok_press.ts';
import { PressTarget } from '../focus/press_target.tsx';
import { isTvActivateKey } from '../focus/remote_keys.ts';
import { Spinner } from '../motion/spinner.tsx';
import styles from './tv_form_buttons.module.css';

interface FormButtonProps {
  label: string;
  /** Undefined disables the button. */
  onPressed?: (() => void) | undefined;
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
}

/** The full-width main button of a step. `busy` changes only its appearance. */
export const TvPrimaryButton = ({ busy = false, ...button }: FormButtonProps & { busy?: boolean }) => (
  <FormButton {...button} variant={button.onPressed ? 'primary' : 'disabled'}>
    {busy ? <Spinner size={18} stroke={2} /> : button.label}
  </FormButton>
);

/** A secondary action, such as "skip". */
export const TvSecondaryButton = (button: FormButtonProps) => (
  <FormButton {...button} variant="secondary">
    {button.label}
  </FormButton>
);

/**
 * `label` is passed to the press target separately from `children`, so the button keeps its name
 * while a spinner replaces the text.
 */
function FormButton({
  label,
  onPressed,
  focusNode,
  autofocus = false,
  variant,
  children,
}: FormButtonProps & { variant: 'primary' | 'secondary' | 'disabled'; children: ReactNode }) {
  const node = useFocusNode(focusNode);
  // The optional call makes OK do nothing on a disabled button.
  const press = useOkPress({ isOk: isTvActivateKey, onPress: () => onPressed?.(), longPressAt: 'repeat' });
  return (
    <PressTarget
      node={node}
      press={press}
      onClick={onPressed}
      onFocusChange={() => {}}
      autofocus={autofocus}
      label={label}
      className={styles.target}
    >
      <div className={styles.button} data-variant={variant}>
        {children}
      </div>
    </PressTarget>
  );
}
