import { expect, it } from 'vitest';
import { BUILT_IN_PICKS } from '../data/built_in_picks.ts';
import { parseFollowEntity, parseFollowSuggestion, parseSportsEvent } from '../data/read_records.ts';
import { entryOfEvent } from '../data/records.ts';
import { findFollowForPick, followTarget, opponentOf, pickFollowCandidate } from './follow_matching.ts';

const follow = (name: string, sport = 'football') =>
  parseFollowEntity({ id: name, legacy: true, entityType: 'team', name, sport })!;
const match = (home: string, away: string) =>
  parseSportsEvent({ id: 'm', sport: 'football', teams: { home, away } })!;

it.each([
  ['Paris SG', [follow('PSG')], 'PSG'],
  ['India', [follow('Indiana Pacers', 'other')], undefined],
  ['England', [follow('England', 'rugby')], undefined],
  ['Barcelona', [follow('Barcelona B'), follow('Barcelona')], 'Barcelona'],
  ['Porto', [follow('الأهلي')], undefined],
])('finds the legacy follow that the pick %s stands for', (name, follows, expected) => {
  const pick = BUILT_IN_PICKS.find((pick) => pick.name === name)!;
  expect(findFollowForPick(pick, follows)?.name).toBe(expected);
});

it('names the opponent of the side with the equal name', () => {
  expect(opponentOf(match('Paris FC', 'Paris'), follow('Paris'))).toBe('Paris FC');
  expect(opponentOf(match('Marseille', 'Paris SG'), follow('Paris Saint-Germain'))).toBeNull();
});

it('offers the first team that is not followed, and finds it among the search results', () => {
  const entry = entryOfEvent(match('Owls', 'Larks'));
  expect(followTarget(entry, [follow('Owls'), follow('Larks')])).toBeNull();
  const derby = entryOfEvent(match('الأهلي', 'الزمالك'));
  expect(followTarget(derby, [follow('الأهلي'), follow('الزمالك')])).toBeNull();
  const target = followTarget(entry, [follow('Owls'), follow('Larks', 'rugby')])!;
  const results = [
    ['Larks', 'rugby'],
    ['Larks Women', 'football'],
    ['Larks', 'football'],
  ].map(
    ([name, sport], id) => parseFollowSuggestion({ entityType: 'team', externalId: `${id}`, name, sport })!,
  );
  expect(pickFollowCandidate(results, target, 'football')).toBe(results[2]);
});
