import {
  type HTMLInputAutoCompleteAttribute,
  type KeyboardEvent,
  type ReactNode,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { MdOutlineVisibility, MdOutlineVisibilityOff } from 'react-icons/md';
import { selectionHaptic } from '../motion/haptics.ts';
import { useFieldInView } from './field_in_view.ts';
import styles from './form_text_field.module.css';

export interface FormTextFieldProps {
  value: string;
  onChange: (text: string) => void;
  /** The placeholder. */
  hint: string;
  /** The accessible name, for when the hint is only an example. */
  label?: string | undefined;
  type?: 'text' | 'email' | 'address' | 'login' | 'code' | 'password';
  /** What password managers may fill in. */
  autoComplete?: HTMLInputAutoCompleteAttribute;
  /** What the keyboard's action key does: move to the next field or submit the form. */
  action: 'next' | 'done';
  disabled?: boolean | undefined;
  invalid?: boolean | undefined;
  trailing?: ReactNode;
}

/** A form field for phones. The keyboard's action key moves to the next field, and submits on the last. */
export function FormTextField({
  value,
  onChange,
  hint,
  label = hint,
  type = 'text',
  autoComplete = 'off',
  action,
  disabled,
  invalid,
  trailing,
}: FormTextFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  useFieldInView(input);
  const isText = type === 'text';
  return (
    <div className={styles.box} data-invalid={invalid || undefined}>
      <input
        ref={input}
        // type="email" would trim spaces before validation sees them.
        type={type === 'password' ? 'password' : 'text'}
        inputMode={type === 'email' ? 'email' : type === 'address' ? 'url' : undefined}
        enterKeyHint={action}
        autoCapitalize={isText ? undefined : type === 'code' ? 'characters' : 'none'}
        autoCorrect="off"
        spellCheck={false}
        // Addresses and passwords read from left to right in every language.
        dir={(value && !isText) || type === 'address' || type === 'code' ? 'ltr' : undefined}
        aria-label={label}
        aria-invalid={invalid || undefined}
        placeholder={hint}
        value={value}
        autoComplete={autoComplete}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
        onFocus={selectionHaptic}
        onKeyDown={(event) => pressActionKey(event, action)}
      />
      {trailing}
    </div>
  );
}

/** Hides what is typed until the eye is pressed. */
export function FormPasswordField(props: Omit<FormTextFieldProps, 'type' | 'trailing'>) {
  const { t } = useTranslation();
  const [isShown, setIsShown] = useState(false);
  const Eye = isShown ? MdOutlineVisibilityOff : MdOutlineVisibility;
  return (
    <FormTextField
      {...props}
      type={isShown ? 'login' : 'password'}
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
  // Native submission does nothing while the button is disabled, so the viewer would
  // see no validation message.
  event.preventDefault();
  const { form } = event.currentTarget;
  if (event.repeat || !form) return;
  if (action === 'done') return form.requestSubmit();
  const fields = [...form.querySelectorAll('input')];
  const next = fields[fields.indexOf(event.currentTarget) + 1];
  if (next) next.focus();
  else event.currentTarget.blur();
}
