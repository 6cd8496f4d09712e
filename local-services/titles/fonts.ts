import { mkdtempSync, openSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { inflateSync } from 'node:zlib';
import sharp from 'sharp';

/** Families by the names that the files give themselves. */
export const ARABIC_FONT = 'Noto Sans Arabic ExtraBold';
export const FONTS = `Inter ExtraBold, ${ARABIC_FONT}, sans-serif`;
export const LOGO_FONT = 'Anton';
const FILES = [
  '@fontsource/anton/files/anton-latin-400-normal.woff',
  '@fontsource/inter/files/inter-latin-800-normal.woff',
  '@fontsource/noto-sans-arabic/files/noto-sans-arabic-arabic-800-normal.woff',
];
let loading: Promise<void> | undefined;

/** Registers the bundled fonts. The renderer otherwise knows only system fonts, and there may be none. */
export function loadFonts() {
  loading ??= load();
  return loading;
}

async function load() {
  const { resolve } = createRequire(import.meta.url);
  for (const name of FILES) {
    const fontfile = openUntilExit(unpackWoff(readFileSync(resolve(name))));
    await sharp({ text: { text: 'A', fontfile, font: 'sans-serif' } })
      .png()
      .toBuffer();
  }
}

/** How wide a text is in pixels if its letters are `size` pixels high. */
export async function widthOfText(text: string, font: string, size: number) {
  await loadFonts();
  const drawn = sharp({ text: { text: escapeText(text), font: `${font} ${size}`, dpi: 72 } });
  return (await drawn.metadata()).width;
}

export const escapeText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/**
 * Returns the path of a file that the system removes when the process has ended. The renderer opens its fonts
 * again for each new size, also while the process exits.
 */
function openUntilExit(content: Buffer) {
  const folder = mkdtempSync(join(tmpdir(), 'korvello-font-'));
  const path = join(folder, 'font.ttf');
  writeFileSync(path, content);
  const descriptor = openSync(path, 'r');
  rmSync(folder, { recursive: true });
  return `/dev/fd/${descriptor}`;
}

const WOFF_HEAD = 44;
const WOFF_ENTRY = 20;
const FONT_HEAD = 12;
const FONT_ENTRY = 16;

/** Converts a WOFF file to a plain font file by decompressing its tables. */
function unpackWoff(woff: Buffer) {
  const tables = woff.readUInt16BE(12);
  const steps = Math.floor(Math.log2(tables));
  const head = Buffer.alloc(FONT_HEAD + FONT_ENTRY * tables);
  woff.copy(head, 0, 4, 8);
  const search = 2 ** steps * FONT_ENTRY;
  [tables, search, steps, tables * FONT_ENTRY - search].forEach((value, at) => {
    head.writeUInt16BE(value, 4 + 2 * at);
  });
  const parts: Buffer[] = [head];
  let at = head.length;
  for (let table = 0; table < tables; table++) {
    const from = WOFF_HEAD + WOFF_ENTRY * table;
    const to = FONT_HEAD + FONT_ENTRY * table;
    const [start, packed, bytes] = [4, 8, 12].map((place) => woff.readUInt32BE(from + place)) as [
      number,
      number,
      number,
    ];
    const stored = woff.subarray(start, start + packed);
    const content = packed < bytes ? inflateSync(stored) : stored;
    woff.copy(head, to, from, from + 4); // name
    woff.copy(head, to + 4, from + 16, from + 20); // checksum
    head.writeUInt32BE(at, to + 8);
    head.writeUInt32BE(bytes, to + 12);
    const padding = Buffer.alloc((4 - (bytes % 4)) % 4);
    parts.push(content, padding);
    at += bytes + padding.length;
  }
  return Buffer.concat(parts);
}
