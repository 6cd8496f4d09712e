import { expect, it } from 'vitest';
import { CatalogueLoadGate } from './catalogue_load_gate.ts';

it.each([
  [true, false, ['films', 'end of films', 'series', 'end of series']],
  [false, true, ['films', 'end of films', 'series', 'end of series']],
  [false, false, ['films', 'series', 'end of films', 'end of series']],
])('television: %s, in the background: %s', async (isTvDevice, isBackground, order) => {
  const gate = new CatalogueLoadGate(isTvDevice);
  const steps: string[] = [];
  const load = (name: string) => async () => {
    steps.push(name);
    await new Promise((resolve) => setTimeout(resolve, 5));
    steps.push(`end of ${name}`);
    throw new Error(name);
  };
  await Promise.allSettled(
    ['films', 'series'].map((name) => gate.runCatalogueLoadGate(load(name), name, { isBackground })),
  );
  expect(steps).toEqual(order);
});

it('lets a television load a list that somebody waits for before it refreshes the others', async () => {
  const gate = new CatalogueLoadGate(true);
  const steps: string[] = [];
  const load = (name: string, isBackground: boolean) =>
    gate.runCatalogueLoadGate(async () => void steps.push(name), name, { isBackground });
  await Promise.all([
    load('channel', true),
    load('series', true),
    load('films', false),
    load('more films', false),
  ]);
  expect(steps).toEqual(['channel', 'films', 'more films', 'series']);
});
