/*
 * Maps a sport's code to its glyph; football has no entry because it is the default, which also
 * covers null and unknown codes.
 */
import type { Glyph } from '#kit/theme/app_icon.tsx';

/**
 * American football shares the rugby glyph.
 */
const ICONS = new Map<string | null | undefined, Glyph>([
  ['basketball', 'basketball'],
  ['motorsport', 'motorsport'],
  ['tennis', 'tennis'],
  ['rugby', 'rugby'],
  ['american_football', 'rugby'],
  ['ice_hockey', 'iceHockey'],
  ['cricket', 'cricket'],
  ['baseball', 'baseball'],
  ['combat', 'combat'],
  ['golf', 'golf'],
  ['volleyball', 'volleyball'],
  ['handball', 'handball'],
  ['cycling', 'cycling'],
]);

export const sportIcon = (sport: string | null | undefined) => ICONS.get(sport) ?? 'football';
