import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

// In jsdom tests Vite would turn `new URL(name, import.meta.url)` into a web address.
const fileOf = (name: string) => pathToFileURL(join(import.meta.dirname, name));

/** Each lasts 19.2 s and has a French and an English sound track and subtitles. */
export const CLIPS = {
  sd: fileOf('sd.mp4'),
  hd: fileOf('hd.mp4'),
  fhd: fileOf('fhd.mp4'),
};
export type ClipName = keyof typeof CLIPS;

export const SUBTITLES = {
  fr: fileOf('fr.srt'),
  en: fileOf('en.srt'),
};
