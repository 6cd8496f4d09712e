import type { PlayerEvent } from '#platform/contract.ts';

/**
 * Whether the failure lies with the stream. An 'incomplete' film ends too early, and what is 'unreadable' has arrived,
 * but is no film: it is empty, for example, or a web page. 'crashed': the player has, again and again. The others lie
 * with this machine: 'closed' when the host does not answer, 'no-player' when libmpv is missing, with the
 * command that installs it as the message, and 'old-player' when it is too old.
 */
export type PlayerErrorKind =
  'closed' | 'crashed' | 'incomplete' | 'no-player' | 'old-player' | 'stream' | 'unreadable';
type ErrorEvent = Omit<Extract<PlayerEvent, { kind: 'error' }>, 'kind'>;
export interface PlayerError {
  readonly kind: PlayerErrorKind;
  readonly message: string;
  /** How the provider has refused the stream; null if it has not. */
  readonly refusal: { readonly status: number; readonly isInUse: boolean } | null;
}

/** How the host and libmpv end their messages about what is no film. */
const UNREADABLE = /(unreadable|unrecognized file) format$/;

export const streamError = ({ message, status, isInUse = false }: ErrorEvent): PlayerError => ({
  kind: message.includes('incomplete film')
    ? 'incomplete'
    : UNREADABLE.test(message)
      ? 'unreadable'
      : 'stream',
  message,
  refusal: status === undefined ? null : { status, isInUse },
});
