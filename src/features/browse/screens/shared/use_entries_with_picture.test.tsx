import { act, render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ServicesProvider } from '#kit/services_context.ts';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useEntriesWithPicture } from './use_entries_with_picture.ts';

const Names = ({ entries }: { entries: readonly HubEntry[] }) =>
  useEntriesWithPicture(entries)
    .map(({ title }) => title)
    .join();

it.each([
  ['leaves out titles whose picture is gone', 'a,gone,b', 'a,b'],
  ['keeps all while none loads', 'gone,gone too', 'gone,gone too'],
])('%s', async (_, titles, shown) => {
  const entries = titles.split(',').map((title) => ({ title, posterUrl: title, tmdbId: null }) as HubEntry);
  const images = { load: async (address: string) => (address.startsWith('gone') ? null : address) };
  const { container } = render(
    <ServicesProvider value={{ images }}>
      <Names entries={entries} />
    </ServicesProvider>,
  );
  await act(async () => {});
  expect(container.textContent).toBe(shown);
});
