/** Whether the failure lies with the login, the media format or the network. */
export type PlayerErrorKind = 'auth' | 'format' | 'network' | 'unknown';
export interface PlayerError {
  readonly kind: PlayerErrorKind;
  readonly message: string;
}

/** The first match wins, because a refused login also says "failed to open". */
const SIGNS: readonly (readonly [kind: PlayerErrorKind, signs: RegExp])[] = [
  ['auth', /forbidden|401|403|451/i],
  ['format', /codec|format|demux/i],
  ['network', /network|timeout|connection|reconnect|failed to open/i],
];

export const classifyPlayerError = (message: string): PlayerError => ({
  kind: SIGNS.find(([, signs]) => signs.test(message))?.[0] ?? 'unknown',
  message,
});
