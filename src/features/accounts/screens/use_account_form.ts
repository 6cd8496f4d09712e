import { useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useScreen } from '#kit/screen_context.ts';

export interface AccountMessage {
  kind: 'error' | 'success';
  text: string;
}

interface Submission {
  /** What the viewer has to correct first. While there is something, nothing is sent. */
  fault?: string | null | undefined;
  /** Resolves with null, or with the reason when the request was refused. */
  send: () => Promise<string | null>;
  /** What to say when `send` rejects. */
  failure: string;
}

/**
 * The state of a form about the account: one submission at a time, and a message below the fields.
 * `onRefused` runs with each error message, for example to shake the form.
 */
export function useAccountForm(onRefused?: () => void) {
  const screen = useScreen();
  const [isBusy, setIsBusy] = useState(false);
  const [message, setMessage] = useState<AccountMessage | null>(null);

  const refuse = (text: string) => {
    setMessage({ kind: 'error', text });
    onRefused?.();
  };
  return {
    isBusy,
    message,
    refuse,
    confirm: (text: string) => setMessage({ kind: 'success', text }),
    /** Call it whenever the viewer types, because the message is about the former input. */
    clearMessage: () => setMessage(null),
    /**
     * Resolves with true when the submission was accepted and the screen is still there. The form then stays
     * busy, because most close now; `release` lets the viewer submit it again.
     */
    async submit({ fault, send, failure }: Submission) {
      if (isBusy) return false;
      if (fault) {
        refuse(fault);
        return false;
      }
      setIsBusy(true);
      setMessage(null);
      const refusal = await send().catch((error) => {
        ignoreExpectedFailure(error);
        return failure;
      });
      if (!screen.isMounted()) return false;
      if (refusal === null) return true;
      refuse(refusal);
      setIsBusy(false);
      return false;
    },
    release: () => setIsBusy(false),
  };
}
export type AccountForm = ReturnType<typeof useAccountForm>;
