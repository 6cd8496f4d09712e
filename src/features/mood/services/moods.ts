import type { BackendClient } from '#core/net/backend_client.ts';
import { readData } from '#core/net/response_envelope.ts';
import { isObject, objectsOf, textOf } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';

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
  const data = readData(await http.get('/explorer/moods', { timeoutMs: TIMEOUT_MS }));
  if (!isObject(data)) throw new Failure('format');
  return objectsOf(data.moods).flatMap((row): Mood[] => {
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
