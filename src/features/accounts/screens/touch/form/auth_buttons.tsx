/*
 * Draws the sign-in buttons: the primary and social ones are thin wrappers that pick a variant and
 * an icon for `AuthButton`, which holds the shared behaviour.
 */
import type { ReactNode } from 'react';
import { FaApple } from 'react-icons/fa';
import { FcGoogle } from 'react-icons/fc';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import styles from './auth_buttons.module.css';

interface AuthButtonProps {
  /**
   * Serves as visible text and as the accessible name. The name is set separately because the
   * spinner replaces the text while the button is busy.
   */
  label: string;
  /** If omitted, the button submits its form. */
  onPress?: () => void;
  /**
   * Disables the button too, whatever `isEnabled` says.
   */
  isBusy?: boolean;
  isEnabled?: boolean;
}

export const AuthPrimaryButton = (props: AuthButtonProps) => <AuthButton {...props} variant="primary" />;

/** Signs in through Apple or Google. */
export const AuthSocialButton = ({
  provider,
  ...props
}: AuthButtonProps & { provider: 'apple' | 'google' }) =>
  provider === 'apple' ? (
    <AuthButton {...props} variant="light" icon={<FaApple size={21} aria-hidden />} />
  ) : (
    <AuthButton {...props} variant="glass" icon={<FcGoogle size={20} aria-hidden />} />
  );

function AuthButton({
  label,
  onPress,
  isBusy = false,
  isEnabled = true,
  variant,
  icon,
}: AuthButtonProps & { variant: 'primary' | 'light' | 'glass'; icon?: ReactNode }) {
  // The type must be explicit: a social button inside the form would otherwise submit it as well.
  return (
    <button
      type={onPress ? 'button' : 'submit'}
      className={`${styles.button} ${styles[variant]}`}
      aria-label={label}
      aria-busy={isBusy}
      disabled={isBusy || !isEnabled}
      onPointerDown={lightHaptic}
      onClick={onPress}
    >
      {isBusy ? (
        <Spinner size={22} />
      ) : (
        <>
          {icon}
          {label}
        </>
      )}
    </button>
  );
}
