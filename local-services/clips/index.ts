/** Each lasts 19.2 s and has a French and an English sound track and subtitles. */
export const CLIPS = {
  sd: new URL('./sd.mp4', import.meta.url),
  hd: new URL('./hd.mp4', import.meta.url),
  fhd: new URL('./fhd.mp4', import.meta.url),
};
export type ClipName = keyof typeof CLIPS;

export const SUBTITLES = {
  fr: new URL('./fr.srt', import.meta.url),
  en: new URL('./en.srt', import.meta.url),
};
