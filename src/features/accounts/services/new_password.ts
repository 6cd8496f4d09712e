export const SHORTEST_PASSWORD = 8;

/** Returns what is wrong with a new password, if anything. Spaces are not trimmed. */
export function validateNewPassword(password: string, confirmation: string) {
  if (!password || !confirmation) return 'empty';
  if (password.length < SHORTEST_PASSWORD) return 'short';
  return password === confirmation ? null : 'different';
}
