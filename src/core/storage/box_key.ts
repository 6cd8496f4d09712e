import type { Secrets } from '#platform/platform.ts';

const KEY_BYTES = 32;

/** The key of a box; a new one is stored before anything is sealed with it. */
export async function readBoxKey(secrets: Secrets, name: string) {
  const stored = bytesOf((await secrets.read(name)) ?? '');
  if (stored?.length === KEY_BYTES) return stored;
  const key = crypto.getRandomValues(new Uint8Array(KEY_BYTES));
  await secrets.write(name, btoa(String.fromCharCode(...key)));
  return key;
}

function bytesOf(text: string) {
  try {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  } catch {
    return null; // not Base64, so not a key that we stored
  }
}
