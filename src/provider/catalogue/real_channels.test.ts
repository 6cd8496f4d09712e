/*
 * Runs the grouping of channels and categories on names written in many ways, then checks the
 * names shown and the keys under which favourites are found. Names go in as bare rows through
 * groupRows or mergedCategories, and the key functions read the channels that come out. The saved
 * keys are fixed values: if the code made others, favourites stored under them would no longer
 * match.
 */
import { expect, it } from 'vitest';
import { channelSearchKey, sentName } from '#text/channels/sent_key.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { favouriteKey, favouriteKeys } from '#text/channels/stored_key.ts';
import { CHANNELS, HABITS, SAVED_KEYS } from '#text/testing/real_channels.ts';
import { groupRows } from './group_rows.ts';
import { mergedCategories } from './merged_categories.ts';

/**
 * Stream ids are places counted from 1, so an id tells which name it came from.
 */
const channelsOf = (...names: string[]) =>
  groupRows(
    'channel',
    names.map((name, at) => ({ stream_id: at + 1, name })),
  );

// In each form, * stands for the channel's name. All forms of one channel come before those of the
// next.
it.each(HABITS.map((forms) => [forms]))('lists each channel once for a provider that writes %j', (forms) => {
  const channels = channelsOf(
    ...CHANNELS.flatMap((channel) => forms.map((form) => form.replace('*', channel))),
  );
  // The order counts too: channels must come out in the order in which they went in.
  expect(channels.map(channelDisplayName).map((name) => name.replace('VIP: ', ''))).toEqual(CHANNELS);
  const [{ versions, otherStreamIds }] = channels as [(typeof channels)[number]];
  const ids = [...versions.map(({ streamId }) => streamId), ...otherStreamIds];
  // With three forms, the first channel owns streams 1, 2 and 3. Each must turn up once, as a
  // version or among the other streams, so that none is lost or doubled.
  expect(ids.sort()).toEqual(forms.map((_, at) => at + 1));
  expect(versions.length).toBeGreaterThan(1);
});

it('lists each category once as well', () => {
  const categories = ['SPORTS', 'NEWS & INFO', '24/7 SHOWS', 'SKY CINEMA', 'LIGUE 1+'];
  // Five categories in three forms make fifteen rows, which must shrink to five again.
  const counts = HABITS.map((forms) => {
    const names = categories.flatMap((category) => forms.map((form) => form.replace('*', category)));
    return mergedCategories(names.map((category_name, category_id) => ({ category_id, category_name })))
      .length;
  });
  expect(counts).toEqual(HABITS.map(() => categories.length));
});

it('keeps the keys under which channels are stored and sent', () => {
  const keys = SAVED_KEYS.map(([name]) => {
    const [channel] = channelsOf(name);
    // A saved row holds a name, its key as a favourite and its key for sending.
    return [name, favouriteKey(channel!), channelSearchKey(sentName(channel!))];
  });
  expect(keys).toEqual(SAVED_KEYS);
});

it('joins the streams of a channel however the list separates its country, and finds its favourite', () => {
  const channels = channelsOf('FR: TF1', 'FR - TF1 HD', 'FR | TF1 FHD', 'FR: TF2');
  expect(channels.map(({ name }) => name)).toEqual(['FR: TF1', 'FR: TF2']);
  expect(favouriteKeys(channels[0]!)).toEqual(expect.arrayContaining(['fr: tf1', 'fr tf1']));
  // A bare name without streams is enough to find the other spelling.
  expect(favouriteKeys({ name: 'FR - TF1' })).toContain('fr: tf1');
});

it('joins a stream that names the country with those of its category that leave it out', () => {
  const list = (...names: [name: string, category: string][]) =>
    groupRows(
      'channel',
      names.map(([name, category_id], at) => ({ stream_id: at + 1, name, category_id })),
    );
  // The third names the country at its end and the last is in another category, yet all four make
  // one channel.
  const [channel, ...others] = list(
    ['FR - TF1 HD', '1'],
    ['TF1 FHD', '1'],
    ['TF1 4K (FR)', '1'],
    ['FR: TF1', '2'],
  );
  expect(others).toEqual([]);
  expect([channelDisplayName(channel!), channel!.versions.length]).toEqual(['TF1', 4]);
  expect(favouriteKeys(channel!)).toContain('fr tf1');
  // Nobody knows which of the two countries is meant by the others.
  const novas = list(['FR: NOVA', '1'], ['NOVA', '1'], ['DE: NOVA', '2'], ['NOVA HD', '2']);
  // Four streams make three channels: the two without a country join each other across categories,
  // but neither of the countries.
  expect(novas.map(({ name }) => name)).toEqual(['FR: NOVA', 'NOVA', 'DE: NOVA']);
});

it('finds a joined channel under the keys of all its streams, and stores it under the plainest', () => {
  const [channel] = channelsOf('FR| TF1 ᴴᴰ', 'FR| TF1 RAW', 'FR| TF1 ᵁᴴᴰ', 'FR| TF1 FHD');
  // The plainest key comes first. FHD adds no key of its own, whereas RAW and the raised letters
  // do.
  expect(favouriteKeys(channel!)).toEqual(['fr tf1', 'fr tf1 ᵁᴴᴰ', 'fr tf1 ᴴᴰ', 'fr tf1 raw', 'fr: tf1']);
  // A name given by the user replaces all the other keys.
  expect(favouriteKeys({ ...channel!, displayName: 'Mine' })).toEqual(['mine']);
});
