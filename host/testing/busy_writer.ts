import { pid } from 'node:process';
import { createTestPlatform } from './platform.ts';

/** Writes in a loop until the test kills the process, and reports each value once it is confirmed. */
export interface Confirmed {
  store: 'box' | 'preferences' | 'file' | 'appended';
  key: string;
  round: number;
}
const LARGE_BYTES = 3_000_000;
const textOf = (round: number, bytes = 2000) => `${round}:${'x'.repeat(bytes)}:end`;

const { boxes, preferences, files } = await createTestPlatform({ data: process.argv[2]! });
const box = await boxes.open('busy', new Uint8Array(32).fill(7));
const encode = (text: string) => new TextEncoder().encode(text);
const write = async (
  store: Confirmed['store'],
  key: string,
  save: (key: string, round: number) => Promise<unknown>,
) => {
  for (let round = Number(process.argv[3]); ; round++) {
    await save(key, round);
    process.send!({ store, key, round } satisfies Confirmed);
  }
};
await Promise.all([
  write('box', 'small', (key, round) => box.put(key, textOf(round))),
  write('box', 'other', (key, round) => box.put(key, textOf(round))),
  write('box', 'large', (key, round) => box.put(key, textOf(round, LARGE_BYTES))),
  write('preferences', 'a', (key, round) => preferences.set(key, textOf(round))),
  write('preferences', 'b', (key, round) => preferences.set(key, textOf(round))),
  write('file', 'list', (key, round) => files.write(`cache/${key}`, encode(textOf(round, LARGE_BYTES)))),
  write('appended', 'parts', (key, round) =>
    files.write(`support/${pid}/${key}`, encode(`${round}\n`), { append: true }),
  ),
]);
