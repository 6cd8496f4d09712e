import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { parseSportsEvent } from '#features/agenda';
import { groupEventChannels, isSameChannelName, timeUntilText } from './event_rules.ts';

it.each([
  ['Sport Max+ HD', 'sport max+ (backup)', true],
  ['Sport 1 4K', 'Sport 14', false],
  ['HD', '4K', false],
  ['الرياضية HD', 'الأخبار HD', false],
  ['الرياضية HD', 'الرياضية 4K', true],
])('compares the channels "%s" and "%s"', (one, other, isSame) => {
  expect(isSameChannelName(one, other)).toBe(isSame);
});

it('keeps the qualities of the recommended channel apart from other channels', () => {
  const { channels, ...event } = parseSportsEvent({
    id: 'e',
    title: 'Race',
    channels: [
      { streamId: 1, name: 'Arena Replay', replay: true },
      { streamId: 2, name: 'Arena HD' },
      { streamId: 3, name: 'Arena 4K' },
    ],
  })!;
  const watch = { kind: 'inPlaylist', channels, channel: channels[1]!, isGuess: false } as const;
  const { primary, versions, others } = groupEventChannels({ ...event, channels, watch });
  expect([primary, versions, others]).toMatchObject([{ streamId: 2 }, [{ streamId: 3 }], [{ streamId: 1 }]]);
});

it.each([
  [0.9, null],
  [59.9, '59'],
  [65, '1:05'],
  [360, '6'],
  [361, null],
])('tells the time until a start in %d minutes', (minutes, text) => {
  const t = ((_: string, values: object) => Object.values(values).join(':')) as unknown as TFunction;
  expect(timeUntilText(t, minutes * 60_000, 0)).toBe(text);
});
