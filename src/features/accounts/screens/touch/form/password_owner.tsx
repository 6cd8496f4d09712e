import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../../accounts_services.ts';

/** Tells password managers for which account the new password of this form is. */
export function PasswordOwner() {
  const { session } = useAccounts();
  const email = useNotifier(session, (s) => s.currentSession()?.user.email);
  return <input type="text" autoComplete="username" value={email ?? ''} readOnly hidden />;
}
