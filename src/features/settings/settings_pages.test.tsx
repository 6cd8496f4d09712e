import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { cacheKey } from '#core/storage/cache_type.ts';
import { MaintenancePage } from '#features/playlists';
import {
  AutoRefreshScreen,
  HiddenCategoriesScreen,
  PushPreferencesScreen,
  SettingsRow,
  StreamQualityScreen,
} from './index.ts';
import { groupCategoriesByLanguage } from './services/category_groups.ts';

const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

it.each([
  [['FR| News', 'FR| Sport'], []],
  [
    ['[en] News', 'FR| News', 'FR| Sport'],
    ['FR 2', 'EN 1'],
  ],
  [['FR| News', 'FRANCE: Sport'], ['FR 1']],
  [['ARAB: News', 'AR| Sport', 'أفلام', 'أفلام HD'], ['AR 3']],
])('groups the categories %j as %j', (names, expected) => {
  const groups = groupCategoriesByLanguage(names.map((name) => ({ id: name, name })));
  expect(groups.map(({ code, categories }) => `${code} ${categories.length}`)).toEqual(expected);
});

it('shows a bulk change before the backend answers, and undoes it in the playlist that it was made in', async () => {
  const { services, weather, playlistId } = await renderSignedIn(<HiddenCategoriesScreen />);
  const { hiddenCategories } = services;
  await press(/FR.*SPORTS/);
  const before = [...hiddenCategories.current.live];
  expect(before).not.toHaveLength(0);

  const change = weather.hold('hidden-categories', { method: 'PUT' });
  await press('Hide all');
  expect(screen.getByText(/categories hidden/)).toBeTruthy();
  await change.arrived;
  await hiddenCategories.setHiddenCategoriesPlaylist('another');
  await press('Undo');
  change.release();
  expect(hiddenCategories.current.live.size).toBe(0);
  await hiddenCategories.setHiddenCategoriesPlaylist(playlistId);
  expect([...hiddenCategories.current.live]).toEqual(before);
});

it('calls each category what its tab calls it', async () => {
  await renderSignedIn(<HiddenCategoriesScreen />);
  expect(await screen.findByText('FR SPORTS')).toBeTruthy();
  await press('Films');
  expect(await screen.findByText('FR · Drame')).toBeTruthy();
});

it('puts back only the alert whose change failed', async () => {
  const { services, weather, platform } = await renderSignedIn(<PushPreferencesScreen />);
  const { tray } = platform.surroundings;
  const isOn = (name: RegExp) => screen.getByRole('button', { name }).getAttribute('aria-pressed') === 'true';
  await press(/Match alerts/);
  await waitFor(async () =>
    expect((await services.pushPreferences.getPreferences()).pushMatchAlerts).toBe(false),
  );

  weather.on('/push/preferences', { method: 'PUT', status: 500 });
  await press(/Playlist alerts/);
  expect(isOn(/Playlist alerts/)).toBe(false);
  await waitFor(() => expect(isOn(/Playlist alerts/)).toBe(true));
  expect(isOn(/Match alerts/)).toBe(false);

  // Who wants an alert is asked for the permission, also after putting it off.
  await services.platform.preferences.set('push_perm_choice', 'later');
  expect(tray.questions).toBe(0);
  await press(/Match alerts/);
  await waitFor(() => expect(tray.questions).toBe(1));
});

it('shows the chosen video quality at the end of its row, as soon as the page of choices is left', async () => {
  await renderSignedIn(
    <>
      <SettingsRow name="videoQuality" pages={{}} onOpen={() => {}} />
      <StreamQualityScreen />
    </>,
  );
  fireEvent.click(await screen.findByRole('radio', { name: /^Ask me/ }));
  await screen.findByRole('button', { name: /^Video quality.*Ask me$/ });
});

it('says whether a refresh worked', async () => {
  const { services, weather } = await renderSignedIn(<AutoRefreshScreen />);
  await press('Refresh now');
  await screen.findByText('Library refreshed');
  services.snackBars.hideCurrent();

  weather.on('player_api.php', { status: 404 });
  weather.on('/player/', { status: 503 });
  await press('Refresh now');
  await screen.findByText(/provider is not sending its list/);
  services.snackBars.hideCurrent();

  weather.on('', { reset: true });
  await press('Refresh now');
  await screen.findByText('No connection. Please try again.');
  expect(services.liveTv.channels).not.toHaveLength(0);
});

it('lists the playlists on the page "My playlists"', async () => {
  const { services } = await renderSignedIn(<MaintenancePage />);
  const { name } = services.playlists.activePlaylist!;
  await screen.findByRole('radio', { name: new RegExp(`^${name}`), checked: true });
  screen.getByRole('button', { name: `Edit or delete “${name}”` });
});

it('clears the cache only when the lists have been fetched anew, and never what the viewer made', async () => {
  const { services, weather } = await renderSignedIn(<MaintenancePage />);
  const { cacheManager, catalogueFolder, playlists } = services;
  const list = cacheKey('playerVodMovies', playlists.activePlaylist!.id);
  const order = cacheKey('categoriesOrder', playlists.activePlaylist!.id);
  await waitFor(async () => expect(await catalogueFolder.catalogueCacheFileAge(list)).not.toBeNull());
  await cacheManager.setCached(order, ['News'], 'categoriesOrder');
  await cacheManager.setCached('cache_calendar_old', [1], 'calendar');

  weather.on('player_api.php', { status: 404 });
  weather.on('/player/', { status: 503 });
  await press('Refresh the whole library');
  await screen.findByText(/provider is not sending its list/);
  expect(await catalogueFolder.catalogueCacheFileAge(list)).not.toBeNull();
  expect(await cacheManager.getCached('cache_calendar_old')).toEqual([1]);

  weather.clear();
  await press('Refresh the whole library');
  await waitFor(async () => expect(await cacheManager.getCached('cache_calendar_old')).toBeNull());
  expect(await cacheManager.getCached(order)).toEqual(['News']);
});

it('tells the backend the chosen language, for its notifications', async () => {
  const { services } = await renderSignedIn();
  const put = vi.spyOn(services.http, 'put');
  await services.appLanguage.change('pt-BR');
  await waitFor(() =>
    expect(put).toHaveBeenCalledWith('/push/preferences', { language: 'pt-BR' }, expect.anything()),
  );
});
