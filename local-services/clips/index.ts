/**
 * The host's build copies every file that is named in a call. Vite would turn a literal
 * `new URL` into a web address.
 */
const fileBeside = (name: string) => new URL(name, import.meta.url);

/** Each lasts 19.2 s and has a French and an English sound track and subtitles. */
export const CLIPS = {
  sd: fileBeside('sd.mp4'),
  hd: fileBeside('hd.mp4'),
  fhd: fileBeside('fhd.mp4'),
};
export type ClipName = keyof typeof CLIPS;

export const SUBTITLES = {
  fr: fileBeside('fr.srt'),
  en: fileBeside('en.srt'),
};
