import { useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useScreen } from '#kit/screen_context.ts';

export interface AccountMessage {
  kind: 'error' | 'success';
  text: string;
}

interface Submission {
  /** What the viewer has to correct first. Nothing is sent then. */
  fault?: string | null | undefined;
  /** Resolves with the reason of a refusal, or with null. */
  send: () => Promise<string | null>;
  /** What to say when `send` rejects. */
  failure: string;
}

/**
 * The state that all forms for accounts share: one submission at a time, and a message below the fields.
 * `onRefused` adds what else tells the viewer of an error, such as a shake.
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
    /** Call it on any input, because the message is about what was there before. */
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
