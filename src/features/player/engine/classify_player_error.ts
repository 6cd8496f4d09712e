/**
 * Whether the failure lies with the login, the media format or the network. An 'incomplete' film ends too
 * early. Two kinds lie with this machine: 'closed' when the host does not answer, and 'no-player' when libmpv
 * is missing. The message of the latter is the command that installs it.
 */
export type PlayerErrorKind =
  'auth' | 'closed' | 'format' | 'incomplete' | 'network' | 'no-player' | 'unknown';
export interface PlayerError {
  readonly kind: PlayerErrorKind;
  readonly message: string;
}

/** The first match wins, because a refused login also says "failed to open". */
const SIGNS: readonly (readonly [kind: PlayerErrorKind, signs: RegExp])[] = [
  ['incomplete', /incomplete film/],
  ['auth', /forbidden|\b(401|403|451|458)\b/i],
  ['format', /codec|format|demux/i],
  ['network', /network|timeout|connection|reconnect|failed to open/i],
];

export function classifyPlayerError(message: string): PlayerError {
  // An address can contain anything, such as the stream id 403.
  const text = message.replace(/\w+:\/\/\S+/g, '');
  return { kind: SIGNS.find(([, signs]) => signs.test(text))?.[0] ?? 'unknown', message };
}
