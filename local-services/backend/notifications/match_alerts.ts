import type * as Api from '#api/index.ts';
import type { Account } from '../../accounts/accounts.ts';
import { DAY_MS, MINUTE_MS } from '../../durations.ts';
import { type Fixture, fixtureState, fixturesBetween } from '../../fixtures.ts';
import type { Records } from '../../records.ts';
import { Household, type Profile } from '../household.ts';
import { activePlaylistOf } from '../playlists.ts';
import { alertMinutesOf, followsOfFixture, followsOfProfile } from '../sports/follows.ts';
import type { SportsParts } from '../sports/sports_view.ts';
import type { Notifier } from './notifier.ts';

interface MatchAlertParts extends SportsParts {
  records: Records;
  notifier: Notifier;
}
type Moment = 'before' | 'start' | 'end';

/** A start or an end that passed longer ago, while the application was closed, is no longer news. */
const NEWS_MS = 10 * MINUTE_MS;
const KEPT_ALERTS = 200;

/** Sends each profile the alerts that are due for its follows, each of them once. */
export async function sendMatchAlerts(parts: MatchAlertParts, now = Date.now()) {
  const { records } = parts;
  const fixtures = fixturesBetween(now - NEWS_MS, now + DAY_MS);
  const writes: Promise<void>[] = [];
  for (const key of records.keysFrom('account/')) {
    const household = new Household(records, records.get<Account>(key)!);
    for (const profile of household.profiles()) {
      const playlist = activePlaylistOf(household, profile);
      // The fixtures are the demo's.
      if (!playlist?.url.startsWith(parts.demoAddress)) continue;
      const follows = followsOfProfile(household, profile.id);
      const notices = household.list<{ eventId: string; minutes: number }>(
        `profile/${profile.id}/calendar-notices`,
      );
      const sentKey = `profile/${profile.id}/match-alerts`;
      for (const fixture of fixtures) {
        const noticeMinutes = notices.find(({ eventId }) => eventId === fixture.id)?.minutes;
        const moment = dueMoment(fixture, followsOfFixture(fixture, follows), noticeMinutes, now);
        if (!moment) continue;
        const alert = `${fixture.id}/${moment}`;
        const sent = household.list<string>(sentKey);
        if (sent.includes(alert)) continue;
        writes.push(
          household.put(sentKey, [alert, ...sent].slice(0, KEPT_ALERTS)),
          sendAlert(parts, { household, profile, playlist, fixture, moment, now }),
        );
      }
    }
  }
  await Promise.all(writes);
}

/** `noticeMinutes` is what the viewer set for this one match, which overrides their follows. */
function dueMoment(
  { startsAt, endsAt, teams }: Fixture,
  follows: readonly Api.Follow[],
  noticeMinutes: number | undefined,
  now: number,
): Moment | null {
  const settings = follows.map((follow) => follow.settings);
  if (settings.length === 0) return null;
  if (now >= endsAt) return teams && settings.some(({ finalScore }) => finalScore) ? 'end' : null;
  if (now >= startsAt)
    return now - startsAt < NEWS_MS && settings.some(({ alertStart }) => alertStart) ? 'start' : null;
  const minutes = noticeMinutes ?? alertMinutesOf(follows);
  return startsAt - now <= minutes * MINUTE_MS ? 'before' : null;
}

function sendAlert(
  { notifier, demoStreamId }: MatchAlertParts,
  alert: {
    household: Household;
    profile: Profile;
    playlist: Pick<Api.Playlist, 'type'>;
    fixture: Fixture;
    moment: Moment;
    now: number;
  },
) {
  const { household, profile, playlist, fixture, moment, now } = alert;
  const common = { choice: 'pushMatchAlerts', title: fixture.title, profileId: profile.id } as const;
  const toAgenda: Api.DeepLink = { screen: 'event_detail' };
  if (moment === 'end') {
    const { home, away } = fixtureState(fixture, now).score!;
    return notifier.notify(household, {
      ...common,
      type: 'MATCH_FINISHED',
      message: ({ finalScore }) => finalScore(`${home}–${away}`),
      deepLink: toAgenda,
    });
  }
  const { channel, broadcaster } = fixture.competition;
  const streamId = channel && playlist.type === 'XTREAM' ? demoStreamId(channel.index) : null;
  const channelName = channel ? broadcaster : undefined;
  const minutesUntil = Math.max(0, Math.ceil((fixture.startsAt - now) / MINUTE_MS));
  return notifier.notify(household, {
    ...common,
    type: 'MATCH_STARTING',
    message: ({ startsIn, starting }) => (moment === 'start' ? starting : startsIn(minutesUntil)),
    deepLink:
      streamId === null
        ? toAgenda
        : { screen: 'live_channel', params: { streamId: String(streamId), channelName } },
    metadata: { teams: fixture.title, channelName, minutesUntil },
  });
}
