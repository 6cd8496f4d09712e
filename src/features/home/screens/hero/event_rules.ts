import type { TFunction } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';
import {
  competitionText,
  localizedText,
  type MatchedEvent,
  primaryChannel,
  type SportsEvent,
  teamColor,
} from '#features/agenda';

const QUALITY_WORDS = /\b(fhd|uhd|hd|sd|4k|hevc|h265|1080p?|720p?|backup|raw)\b/g;

/** Letters of every script count, and names that hold nothing but a quality are never the same. */
export function isSameChannelName(one: string, other: string) {
  const reduce = (name: string) =>
    name
      .toLowerCase()
      .replace(QUALITY_WORDS, '')
      .replace(/[^\p{L}\p{N}+]+/gu, ' ')
      .trim();
  return one === other || (reduce(one) !== '' && reduce(one) === reduce(other));
}

/** Splits an event's streams into those of its primary channel, that one included, and all others. */
export function groupEventChannels(event: MatchedEvent) {
  const primary = primaryChannel(event);
  const options = event.watch.channels;
  const sameChannel = options.filter(({ name }) => primary && isSameChannelName(name, primary.name));
  return {
    primary,
    sameChannel,
    versions: sameChannel.filter((option) => option !== primary),
    others: options.filter((option) => !sameChannel.includes(option)),
  };
}

export const competitionName = (t: TFunction, language: string, event: SportsEvent) =>
  localizedText(event, language, 'competition') ?? competitionText(t, event);

/** The custom properties that tint an event's artwork. */
export const teamColours = ({ home, away }: SportsEvent) =>
  home && away
    ? { '--home': teamColor(home), '--away': teamColor(away) }
    : { '--home': '#004170', '--away': '#a50044' };

/** The first word of three letters or more of each team. */
export const compactTeamsLine = (teams: readonly string[]) =>
  teams.map((name) => name.split(/\s+/).find(({ length }) => length >= 3) ?? name).join(' – ');

/** Null unless the start is between a minute and six hours away. */
export function timeUntilText(t: TFunction, start: number | null, now: number) {
  const total = start === null ? 0 : Math.trunc((start - now) / MINUTE_MS);
  if (total < 1 || total > 360) return null;
  const [hours, minutes] = [Math.floor(total / 60), total % 60];
  if (hours === 0) return t('discovery.explorer.inMinutes', { minutes });
  if (minutes === 0) return t('discovery.explorer.inHours', { hours });
  return t('discovery.explorer.inHoursMinutes', { hours, minutes: String(minutes).padStart(2, '0') });
}
