export const SHORTEST_PASSWORD = 8;

/** As typed: spaces count like all other characters. */
export function faultOfNewPassword(password: string, confirmation: string) {
  if (!password || !confirmation) return 'empty';
  if (password.length < SHORTEST_PASSWORD) return 'short';
  return password === confirmation ? null : 'different';
}
