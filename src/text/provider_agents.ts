/** User agents of well-known players. Some providers refuse all but one of them. */
export const providerUserAgents = [
  'RIRIVaduvedo/1.0',
  'TiviMate/4.5.0',
  'Mozilla/5.0 (QtEmbedded; U; Linux; C)',
  'VLC/3.0.20 LibVLC/3.0.20',
] as const;

export const isRefusal = (status: number) => [403, 406, 418, 451].includes(status);

/** Tries one user agent after another while the provider refuses. Returns the last response. */
export async function askAsKnownPlayer<Answer extends { status: number }>(
  ask: (userAgent: string) => Promise<Answer>,
): Promise<Answer> {
  const [first, ...others] = providerUserAgents;
  let answer = await ask(first);
  for (const agent of others) {
    if (!isRefusal(answer.status)) break;
    answer = await ask(agent);
  }
  return answer;
}
