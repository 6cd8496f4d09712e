import { type HTMLInputAutoCompleteAttribute, type KeyboardEvent, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MdOutlineVisibility, MdOutlineVisibilityOff } from 'react-icons/md';
import { selectionHaptic } from '../../../../../ui/kit/motion/haptics.ts';
import styles from './auth_text_field.module.css';

export interface AuthTextFieldProps {
  value: string;
  onChange: (text: string) => void;
  /** Stands in the empty field. */
  hint: string;
  type?: 'text' | 'email' | 'password';
  /** What password managers may fill in. */
  autoComplete?: HTMLInputAutoCompleteAttribute;
  /** Of the keyboard's own key: to the next field, or to submit the form. */
  action: 'next' | 'done';
  disabled?: boolean | undefined;
  trailing?: ReactNode;
}

export function AuthTextField({
  value,
  onChange,
  hint,
  type = 'text',
  autoComplete = 'off',
  action,
  disabled,
  trailing,
}: AuthTextFieldProps) {
  const isText = type === 'text';
  return (
    <div className={styles.box}>
      <input
        // "email" would take the spaces away that the checks should see
        type={type === 'password' ? 'password' : 'text'}
        inputMode={type === 'email' ? 'email' : undefined}
        enterKeyHint={action}
        autoCapitalize={isText ? undefined : 'none'}
        autoCorrect="off"
        spellCheck={false}
        // Addresses and passwords read from left to right in every language.
        dir={value && !isText ? 'ltr' : undefined}
        aria-label={hint}
        placeholder={hint}
        {...{ value, autoComplete, disabled }}
        onChange={(event) => onChange(event.target.value)}
        onFocus={selectionHaptic}
        onKeyDown={(event) => pressActionKey(event, action)}
      />
      {trailing}
    </div>
  );
}

/** Hides what is typed until the eye is pressed. */
export function AuthPasswordField(props: Omit<AuthTextFieldProps, 'type' | 'trailing'>) {
  const { t } = useTranslation();
  const [isShown, setIsShown] = useState(false);
  const Eye = isShown ? MdOutlineVisibilityOff : MdOutlineVisibility;
  return (
    <AuthTextField
      {...props}
      type={isShown ? 'text' : 'password'}
      trailing={
        <button
          type="button"
          className={styles.eye}
          aria-label={t(isShown ? 'auth.hidePassword' : 'auth.showPassword')}
          // The keyboard stays open, and the caret where it was.
          onPointerDown={(event) => event.preventDefault()}
          onClick={() => {
            selectionHaptic();
            setIsShown(!isShown);
          }}
        >
          <Eye size={22} aria-hidden />
        </button>
      }
    />
  );
}

function pressActionKey(event: KeyboardEvent<HTMLInputElement>, action: 'next' | 'done') {
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
  // The browser's own way would do nothing while the button is disabled, and nobody would learn why.
  event.preventDefault();
  const { form } = event.currentTarget;
  if (event.repeat || !form) return;
  if (action === 'done') return form.requestSubmit();
  const fields = [...form.querySelectorAll('input')];
  const next = fields[fields.indexOf(event.currentTarget) + 1];
  if (next) next.focus();
  else event.currentTarget.blur();
}
