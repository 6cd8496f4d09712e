import type { TFunction } from 'i18next';
import { formatClock, MINUTE_MS } from '#core/days.ts';
import { formatDateLocalized, formatLine } from '#kit/theme/formats.ts';
import { type MatchedEvent, primaryChannel, type WhereToWatch } from '../../data/channels/where_to_watch.ts';
import { agendaBucketKey, isNightTime } from '../../data/days.ts';
import type { SportsEvent } from '../../data/records.ts';
import { displayQualityLabel, recommendedOption, type WatchOption } from '../../match/watch_options.ts';
import { teamColor } from '../team_color.ts';
import { watchText } from '../watch_text.ts';

const SPORT_COLOURS = new Map<string | undefined, readonly [from: string, to?: string]>([
  ['football', ['#1f5a3a', '#23663f']],
  ['soccer', ['#1f5a3a', '#23663f']],
  ['basketball', ['#8a4a1c', '#a65b24']],
  ['motorsport', ['#3a3f4b', '#4a505e']],
  ['f1', ['#3a3f4b', '#4a505e']],
  ['tennis', ['#5a6b1a']],
  ['rugby', ['#5c3a1f']],
  ['american_football', ['#5c3a1f']],
  ['ice_hockey', ['#26547a']],
]);
const NIGHT_BLUE = '#1a1b3a';

const sportColors = (sport: string | null) =>
  SPORT_COLOURS.get(sport?.toLowerCase()) ?? (['#332b78'] as const);

export function sportGradient(sport: string | null) {
  const [from, to = `color-mix(in srgb, ${from}, #fff 8%)`] = sportColors(sport);
  return `linear-gradient(to right, ${from}, ${to})`;
}

/** From the home side to the away side. */
export function matchHeaderColors({ home, away, sport }: SportsEvent) {
  const muted = (team: string) => `color-mix(in srgb, ${teamColor(team)}, ${NIGHT_BLUE} 30%)`;
  return home && away
    ? [muted(home), NIGHT_BLUE, muted(away)]
    : ['#2a2f6b', NIGHT_BLUE, sportColors(sport)[0]];
}

const withQuality = (name: string, quality: string | null) =>
  quality ? `${name} ${displayQualityLabel(quality)}` : name;

export const availabilityLine = (t: TFunction, watch: WhereToWatch) =>
  watch.kind === 'inPlaylist' ? withQuality(watch.channel.name, watch.channel.quality) : watchText(t, watch);

/** The channel that OK plays on a live card, and another quality in which the match is shown. */
export function liveAvailabilityLine(t: TFunction, event: MatchedEvent, options: readonly WatchOption[]) {
  const channel = primaryChannel(event);
  if (!channel) return null;
  const quality = recommendedOption(options)?.quality ?? channel.quality;
  const other = options
    .flatMap((option) =>
      option.quality && !option.channel.replay ? displayQualityLabel(option.quality) : [],
    )
    .find((label) => label !== displayQualityLabel(quality ?? ''));
  return formatLine([
    withQuality(channel.name, quality),
    t('discovery.agenda.inPlaylistShort'),
    event.watch.isGuess && t('discovery.live.probableTag'),
    other && t('tvV2.agenda.alsoIn', { quality: other }),
  ]);
}

/** The day of the kick-off, and during the last six hours the time that is left. */
export function countdownLabel(texts: { t: TFunction; language: string }, kickoff: number, now: number) {
  const { t } = texts;
  const day = tvAgendaDayLabel(texts, kickoff, now);
  const minutes = Math.trunc((kickoff - now) / MINUTE_MS);
  if (minutes < 1 || minutes >= 360) return day;
  if (minutes < 60) return formatLine([day, t('tvV2.agenda.inMinutes', { n: minutes })]);
  const m = String(minutes % 60).padStart(2, '0');
  return formatLine([day, t('tvV2.agenda.inHours', { h: Math.trunc(minutes / 60), m })]);
}

interface Texts {
  readonly t: TFunction;
  readonly language: string;
}

export function tvAgendaDayLabel({ t, language }: Texts, kickoff: number, now: number) {
  switch (agendaBucketKey(kickoff, now)) {
    case 'today':
      return t('tvV2.agenda.dayToday');
    case 'tonight':
      return t(isNightTime(kickoff) ? 'tvV2.agenda.dayNight' : 'tvV2.agenda.dayTonight');
    case 'tomorrow':
      return t('tvV2.agenda.dayTomorrow');
    default:
      return formatDateLocalized(language, 'EEE d MMM', new Date(kickoff));
  }
}

export const tvAgendaDayTimeLabel = (texts: Texts, kickoff: number, now: number) =>
  `${tvAgendaDayLabel(texts, kickoff, now)} · ${formatClock(kickoff)}`;
