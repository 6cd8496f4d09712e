import type { ReactNode } from 'react';
import { type FocusNode, useFocusNode, useHasFocus } from '../focus/focus_node.ts';
import { useOkPress } from '../focus/ok_press.ts';
import { PressTarget } from '../focus/press_target.tsx';
import { isTvActivateKey } from '../focus/remote_keys.ts';
import { useFocusScale } from '../motion/focus_scale.ts';
import { Spinner } from '../motion/spinner.tsx';
import styles from './tv_form_buttons.module.css';

interface FormButtonProps {
  label: string;
  /** None: it does nothing. */
  onPressed?: (() => void) | undefined;
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
}

/** The main action of a step; as wide as its place. Busy changes only what it shows. */
export const TvPrimaryButton = ({ busy = false, ...button }: FormButtonProps & { busy?: boolean }) => (
  <FormButton {...button} look={button.onPressed ? 'primary' : 'disabled'}>
    {busy ? <Spinner size={18} stroke={2} /> : button.label}
  </FormButton>
);

/** The lesser one beside it, such as "skip". */
export const TvSecondaryButton = (button: FormButtonProps) => (
  <FormButton {...button} look="secondary">
    {button.label}
  </FormButton>
);

function FormButton({
  label,
  onPressed,
  focusNode,
  autofocus = false,
  look,
  children,
}: FormButtonProps & { look: 'primary' | 'secondary' | 'disabled'; children: ReactNode }) {
  const node = useFocusNode(focusNode);
  const scale = useFocusScale(useHasFocus(node));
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
      <div className={styles.button} data-look={look} style={{ scale }}>
        {children}
      </div>
    </PressTarget>
  );
}
