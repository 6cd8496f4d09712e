import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { objectsOf, textOf } from '#core/read_values.ts';

export interface Mood {
  readonly id: string;
  readonly label: string;
  readonly emoji: string;
  /** CSS colours. Pages are tinted with the first one. */
  readonly gradientColors: readonly string[];
}

const TIMEOUT_MS = 5000;
const USUAL_COLOURS = ['#000000', '#9E9E9E'];

export const freeTextMood = (label: string): Mood => ({
  id: 'free_text',
  label,
  emoji: '💬',
  gradientColors: ['#667EEA', '#764BA2', '#F093FB'],
});

/** The moods that the backend offers. */
export async function getMoods(http: Pick<BackendClient, 'get'>) {
  const data = readMembers(await http.get('/explorer/moods', { timeoutMs: TIMEOUT_MS }));
  return objectsOf(data.moods).flatMap((row: Api.Unread<Api.Mood>): Mood[] => {
    const id = textOf(row.id);
    if (!id) return [];
    const colours = Array.isArray(row.gradientColors) ? row.gradientColors.flatMap(cssColour) : [];
    return [
      {
        id,
        label: textOf(row.label) ?? '',
        emoji: textOf(row.emoji) ?? '',
        gradientColors: colours.length > 0 ? colours : USUAL_COLOURS,
      },
    ];
  });
}

/** Eight digits begin with the opacity, which comes last in CSS. */
const cssColour = (value: unknown) => {
  const [, opacity = '', colour] = /^#([\da-f]{2})?([\da-f]{6})$/i.exec(String(value)) ?? [];
  return colour ? [`#${colour}${opacity}`] : [];
};
