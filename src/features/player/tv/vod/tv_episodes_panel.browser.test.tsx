/*
 * Renders the episode list in a real browser, with enough episodes that only a part fits the 600
 * px box. The tests check the headings, the number of drawn cards and the focus.
 */
import { expect, it, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderWith } from '#app/testing/render_with.tsx';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { EpisodeList } from './tv_episodes_panel.tsx';

/** Season 0 has a hundred episodes, like the others. */
const episodes = Array.from({ length: 1000 }, (_, at) => {
  // The id is the position in the list: "600" is season 6, episode 1.
  const [season, episodeNum] = [Math.floor(at / 100), 1 + (at % 100)];
  return { id: `${at}`, season, episodeNum, title: '', movieImage: null } as EpisodeItem;
});

async function openOn(currentId: string) {
  const { container } = await renderWith(
    <div style={{ height: 600 }}>
      <EpisodeList episodes={episodes} specialsName="Extras" currentId={currentId} onSelect={() => {}} />
    </div>,
    { device: { isTvDevice: true }, navigator: new AppNavigator() },
  );
  const headings = () => [...container.querySelectorAll('h3')].map((heading) => heading.textContent);
  return { container, headings };
}

it('calls the specials what the provider calls them', async () => {
  const { headings } = await openOn('0');
  await vi.waitFor(() => expect(headings()).toEqual(['Extras']));
});

it('draws the episodes in view of a long series, and starts on the playing one', async () => {
  const { container, headings } = await openOn('600');
  const focused = () => document.activeElement?.textContent ?? '';
  await vi.waitFor(() => expect(focused()).toContain('S06E01'));
  // Each card holds one bdi, so this counts the cards in the document.
  expect(container.querySelectorAll('bdi').length).toBeLessThan(20);
  // The two cards above the playing one are S05E99 and S05E100, which carry no heading.
  await vi.waitFor(() => expect(headings()).toEqual(['Season 6']));
  await userEvent.keyboard('{ArrowDown}');
  // Titles are empty here, so the card falls back to "Episode 2".
  await vi.waitFor(() => expect(focused()).toMatch(/S06E02.*Episode 2/));
});
