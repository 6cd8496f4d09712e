import { randomUUID } from 'node:crypto';
import { readFile, rename, writeFile } from 'node:fs/promises';
import { machine, type } from 'node:os';

/** Placeholder texts that manufacturers leave in the firmware. */
const EMPTY_WORDS =
  /^(|to be filled.*|default string|system (manufacturer|product name)|not (specified|applicable)|o\.e\.m\.|none|unknown)$/i;

/**
 * Returns manufacturer and model from the firmware, or else the operating system and processor architecture.
 */
export async function readMachine() {
  const [brand, model] = await Promise.all(
    ['sys_vendor', 'product_name'].map(async (name) => {
      const text = await readFile(`/sys/devices/virtual/dmi/id/${name}`, 'utf8').catch(() => '');
      return EMPTY_WORDS.test(text.trim()) ? null : text.trim();
    }),
  );
  return brand && model ? { brand, model } : { brand: type(), model: machine() };
}

/** Returns a random id that is created once and stored in this file. */
export async function readInstallationId(path: string) {
  const known = (await readFile(path, 'utf8').catch(() => '')).trim();
  if (/^[\da-f-]{36}$/.test(known)) return known;
  const id = randomUUID();
  await writeFile(`${path}.new`, id, { mode: 0o600 });
  await rename(`${path}.new`, path);
  return id;
}
