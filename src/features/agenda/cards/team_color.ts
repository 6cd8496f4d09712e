import { textHash } from '#features/posters';

const PLACEHOLDER_COLOURS = [
  '#1f4e9c',
  '#a5003f',
  '#0f7a55',
  '#6a2c91',
  '#b25e09',
  '#1c6e8c',
  '#8a1c1c',
  '#2b3a67',
];

/** A stable colour for a team or a title. */
export const teamColor = (name: string | null | undefined) =>
  name ? PLACEHOLDER_COLOURS[textHash(name) % PLACEHOLDER_COLOURS.length]! : '#2b3245';
