import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { channelHealthErrorText } from './services/channel_health_service.ts';
import type { ChannelHealthResult } from './services/records.ts';
import { ScannedChannels } from './services/scanned_channels.ts';

async function openHealth(options: Parameters<typeof renderSignedIn>[1] = {}) {
  const app = await renderSignedIn(null, options);
  const health = app.services.channelHealth;
  await health.openChannelHealth(app.playlistId);
  const category = health.overview.value!.categories[0]!;
  const target = { kind: 'category', name: category.name } as const;
  const find = async (query: string) => {
    await health.search(query);
    return health.currentSearch!.hits!;
  };
  return { ...app, health, target, find };
}

it.each(['equipe', 'ÉQUIPE', 'france equi'])('finds the channel that "%s" means', (filterText) => {
  const results = ["L'Équipe", 'Arena'].map((name) => ({ name, group: 'France' }) as ChannelHealthResult);
  const found = new ScannedChannels(results).visible({ statusFilter: null, sortKey: 'name', filterText });
  expect(found.map(({ name }) => name)).toEqual(["L'Équipe"]);
});

it('finds exactly the channels that are down, updates the category, and folds a probe into every list', async () => {
  // This account allows one connection, and the provider refuses a second.
  const { health, weather, target, find, playlistId } = await openHealth({ demo: { viewer: 'single' } });
  const broken = await find('Velrador Plus');
  const inCategory = broken.filter(({ group }) => group === target.name).slice(0, 3);
  expect(inCategory).toHaveLength(3);
  for (const { index } of inCategory) weather.on(`/single/${index}.`, { status: 404 });

  const result = (await health.runScan(target))!;
  const down = new ScannedChannels(result.results).visible({
    statusFilter: 'down',
    sortKey: 'name',
    filterText: '',
  });
  expect(down.map(({ index }) => index).sort()).toEqual(inCategory.map(({ index }) => index).sort());
  expect(result.up + result.slow).toBe(result.total - 3);
  const tile = () => health.overview.value!.categories[0]!;
  expect(tile()).toMatchObject({ scanned: true, down: 3 });

  const channel = down.find(({ resolution }) => resolution === 'FHD')!;
  await health.pins.togglePin(channel);
  weather.clear();
  const probe = await health.deepProbe(playlistId, channel.index, new AbortController().signal);
  expect(probe.streamAnalysis).toMatchObject({
    videoCodec: 'h264',
    videoWidth: 1920,
    videoHeight: 1080,
    audioCodec: 'aac',
  });
  expect(health.scan).toMatchObject({ result: { down: 2, total: result.total } });
  expect(tile().down).toBe(2);
  expect(health.pins.channels[0]!.status).toBe(probe.status);
  expect(health.currentSearch!.hits!.find(({ index }) => index === channel.index)!.status).toBe(probe.status);
});

it('leaves the only connection to the person who is watching, and says so', async () => {
  const { health, target, call, playlistId, services } = await openHealth({
    demo: { type: 'M3U', viewer: 'single' },
  });
  await call('POST /player/stream-sentrel', { playlistId, streamType: 'live', streamId: 7 });
  await health.runScan(target);
  expect(
    health.scan.kind === 'failed' && channelHealthErrorText(services.texts.t, health.scan.failure),
  ).toContain('All connections of this playlist are in use');
  await health.refresh();
  expect(health.overview.value!.categories[0]).toMatchObject({ scanned: false });
});

it('scans an M3U list, and answers a repeated scan from what it has stored', async () => {
  const { health, target, weather } = await openHealth({ demo: { type: 'M3U' } });
  expect(await health.runScan(target)).toMatchObject({ fromCache: false, total: 12, down: 0 });
  weather.on('/demo/demo/', { status: 404 });
  expect(await health.runScan(target)).toMatchObject({ fromCache: true, down: 0 });
  await vi.waitFor(() => expect(health.history.value?.snapshots).toHaveLength(1));
});

it('keeps the order of pins and categories without the backend, and shows nothing of them for another playlist', async () => {
  const { health, weather, find, call, embedded, playlistId } = await openHealth();
  const [first, second] = await find('Velrador');
  await Promise.all([
    health.pins.togglePin(first!),
    health.pins.togglePin(second!),
    health.pins.reorder([first!.index, second!.index]),
  ]);
  const last = health.overview.value!.categories.at(-1)!.name;
  health.reorderCategories([last]);
  const pinned = () => health.pins.channels.map(({ index }) => index);
  await health.refresh();
  expect(pinned()).toEqual([first!.index, second!.index]);

  const otherId = await addTestPlaylist(
    call,
    demoPlaylist(embedded.settings.KORVELLO_DEMO_ADDRESS, { name: 'Other', viewer: 'single' }),
  );
  const late = [
    health.search('Belragard'),
    health.runScan({ kind: 'category', name: last }),
    health.refresh(),
  ];
  await Promise.all([health.openChannelHealth(otherId), ...late]);
  expect([pinned(), health.currentSearch, health.scan]).toEqual([[], null, { kind: 'idle' }]);
  expect(health.overview.value!.categories[0]!.name).not.toBe(last);

  weather.on('/pinned-channels', { reset: true });
  await health.openChannelHealth(playlistId);
  expect(pinned()).toEqual([first!.index, second!.index]);
  expect(health.overview.value!.categories[0]!.name).toBe(last);
});

it('shows with a pinned channel no state of another one that has its number now', async () => {
  const { health, find, playlistId } = await openHealth();
  const [channel] = await find('Velrador');
  await health.pins.togglePin(channel!);
  const probe = await health.deepProbe(playlistId, channel!.index, new AbortController().signal);
  health.pins.refreshPinnedFromProbe(channel!.index, { ...probe, name: 'Another', status: 'down' });
  await health.refresh();
  expect(health.pins.channels[0]!.status).toBe(probe.status);

  const other = { ...channel!, name: 'Another' };
  expect(health.pins.isPinned(other)).toBe(false);
  await health.pins.togglePin(other);
  await health.refresh();
  expect(health.pins.channels.map(({ name }) => name)).toEqual(['Another']);
});

it('words each failure of a scan', async () => {
  const { health, weather, services } = await openHealth();
  for (const [storm, text] of [
    [{ status: 429, body: '<html>' }, 'The channels have just been scanned. Please try again later.'],
    [{ status: 429, body: '{"message":"Wait 1500 ms"}' }, 'Wait 1500 ms'],
    [{ status: 503 }, 'Server temporarily unavailable.'],
    [
      { status: 502, body: '{"error":"PROVIDER_REFUSES_SERVER"}' },
      services.texts.t('contentSpeed.providerRefusesServer'),
    ],
    [{ body: '{"success":false}' }, 'Failed to load data. Try again.'],
    [{ reset: true }, 'Connection failed. Check your internet.'],
  ] as const) {
    weather.on('/channels/health', storm);
    expect(await health.runScan({ kind: 'sample' })).toBeUndefined();
    expect(
      health.scan.kind === 'failed' && channelHealthErrorText(services.texts.t, health.scan.failure),
    ).toBe(text);
  }
});
