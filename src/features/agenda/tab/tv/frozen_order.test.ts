import { expect, it } from 'vitest';
import type { AgendaListItem, AgendaSection } from '../agenda_sections.ts';
import { FrozenOrder } from './frozen_order.ts';

/** Each row is a key and the minute that it shows, such as "a80". */
const sectionsOf = (rows: Partial<Record<AgendaSection['key'], string[]>>) =>
  Object.entries(rows).map(([key, items]) => ({
    key: key as AgendaSection['key'],
    items: items.map((text) => ({ key: text[0]!, date: Number(text.slice(1)) }) as AgendaListItem),
  }));

it('keeps the rows in place with their newest content, and drops what has left the agenda', () => {
  const order = new FrozenOrder();
  const freeze = (rows: Parameters<typeof sectionsOf>[0], isComplete = true) =>
    order.freezeAgendaOrder(sectionsOf(rows), isComplete);
  freeze({ tonight: ['z1'] }, false);
  freeze({ tonight: ['a80', 'b1'], tomorrow: ['c1'] });
  expect(freeze({ tonight: ['d1', 'b2', 'a81'], tomorrow: ['c1'] })).toEqual(
    sectionsOf({ tonight: ['a81', 'b2'], tomorrow: ['c1'] }),
  );
  expect(freeze({ tonight: ['d1', 'b3'] })).toEqual(sectionsOf({ tonight: ['b3'] }));
  expect(freeze({ tonight: ['d1'] })).toEqual(sectionsOf({ tonight: ['d1'] }));
  expect(freeze({})).toEqual([]);
});
