/*
 * Turns the backend's untyped answers into the agenda's records. Each parser views its value as a
 * row whose fields are all in doubt, and reads them one by one into a typed value, null or a
 * default. A parser gives null when a field it cannot do without is missing, and readList then
 * drops that element, so one bad row does not cost the whole list. Agenda entries, the home's
 * highlight and the "tonight" items share parseSportsEvent, which in turn reads channels,
 * broadcast and scores.
 */
import type * as Api from '#api/index.ts';
import {
  isObject,
  objectsOf,
  positiveIntOf,
  type Row,
  realOf,
  rowOf,
  timeOf,
  wholeNumberOf,
} from '#core/read_values.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import type {
  Agenda,
  AgendaEntry,
  AgendaHighlight,
  AgendaSuggestion,
  Broadcast,
  BroadcastCandidate,
  BroadcastStatus,
  EventChannel,
  FollowEntity,
  FollowSuggestion,
  FormResult,
  LiveScore,
  MatchDetail,
  SportsEvent,
  TonightEpisode,
} from './records.ts';

/**
 * Maps each status to the text that the backend sends for it. The satisfies clause makes the
 * compiler reject a status without a text, so a new BroadcastStatus needs an entry here before it
 * can be read.
 */
export const BROADCAST_STATUS_TEXTS = {
  confirmed: 'confirmed',
  likely: 'likely',
  toConfirm: 'to_confirm',
  unavailable: 'unavailable_in_playlist',
  unknown: 'unknown',
} satisfies Record<BroadcastStatus, string>;
const BROADCAST_STATUSES = Object.keys(BROADCAST_STATUS_TEXTS) as BroadcastStatus[];
/**
 * Applies only when a follow's settings have no alertBefore at all; an explicit null stays null
 * and means no alert.
 */
const DEFAULT_ALERT_MINUTES = 15;

/**
 * Numbers and booleans become text, so an id of 42 reads as "42" and 0 as "0". Objects, arrays and
 * null give null, since typeof null is "object" too, and so does text that is blank after
 * trimming.
 */
export const trimmedOrNull = (value: unknown) =>
  value === undefined || typeof value === 'object' ? null : String(value).trim() || null;

/** Leaves out the elements that cannot be read. */
export const readList = <Item>(value: unknown, read: (element: unknown) => Item | null): Item[] =>
  Array.isArray(value) ? value.map((element) => read(element)).filter((item) => item !== null) : [];

/**
 * Reads an event from a row of its own or from an agenda row that holds more fields. Only the id
 * is required. Without a title, the two teams make one, such as "Lyon - Nice"; if either is
 * missing too, the title is empty rather than null.
 */
export function parseSportsEvent(value: unknown): SportsEvent | null {
  const row: Api.Unread<Api.SportsEvent> = rowOf(value);
  const id = trimmedOrNull(row.id);
  if (!id) return null;
  const teams: Api.Unread<Api.SportsEvent['teams']> = rowOf(row.teams);
  const competition: Api.Unread<Api.SportsEvent['competition']> = rowOf(row.competition);
  // The league may be an object or plain text. trimmedOrNull gives null for an object, so the last
  // fallback of competitionLabel takes row.league only when it is text.
  const league = rowOf(row.league);
  const home = trimmedOrNull(teams.home);
  const away = trimmedOrNull(teams.away);
  return {
    id,
    sport: trimmedOrNull(row.sport),
    title: trimmedOrNull(row.title) ?? (home && away ? `${home} - ${away}` : ''),
    home,
    away,
    status: trimmedOrNull(row.status) ?? 'scheduled',
    startsAt: timeOf(row.startsAt),
    endsAt: timeOf(row.endsAt),
    progress: realOf(row.progress),
    minute: wholeNumberOf(row.minute),
    competitionLabel:
      trimmedOrNull(row.competitionLabel) ??
      trimmedOrNull(competition.name) ??
      trimmedOrNull(league.name) ??
      trimmedOrNull(row.league),
    leagueId: trimmedOrNull(competition.leagueId) ?? trimmedOrNull(league.id),
    homeBadgeUrl: trimmedOrNull(teams.homeBadgeUrl),
    awayBadgeUrl: trimmedOrNull(teams.awayBadgeUrl),
    competitionLogoUrl: trimmedOrNull(row.competitionLogoUrl) ?? trimmedOrNull(competition.logoUrl),
    labels: Object.fromEntries(
      Object.entries(rowOf(row.labels)).filter((label): label is [string, Row] => isObject(label[1])),
    ),
    channels: readList(row.channels, parseEventChannel),
    broadcast: parseBroadcast(row.broadcast, row.candidates),
    liveScore: parseScore(row.liveScore),
    scores: parseScore(row.scores),
  };
}

function parseEventChannel(value: unknown): EventChannel | null {
  const row: Api.Unread<Api.EventChannel> = rowOf(value);
  const name = trimmedOrNull(row.name);
  const streamId = wholeNumberOf(row.streamId);
  // The null check matters: a stream id of 0 is valid and must not be dropped as falsy.
  if (!name || streamId === null) return null;
  const replay = row.replay === true || row.isReplay === true;
  return {
    name: channelDisplayName({ name }),
    streamId,
    quality: trimmedOrNull(row.quality),
    probable: false,
    replay,
  };
}

/**
 * Candidates within the broadcast win; those that stand beside it on the event are used only when
 * it has none that can be read.
 */
export function parseBroadcast(value: unknown, fallbackCandidates?: unknown): Broadcast | null {
  const row: Api.Unread<Api.Broadcast> = rowOf(value);
  const own = readList(row.candidates, parseCandidate);
  const candidates = own.length > 0 ? own : readList(fallbackCandidates, parseCandidate);
  // Candidates alone are enough for a broadcast. An event with candidates ["A"] and no broadcast
  // object gets one with status "unknown", so that the device can still look for "A".
  if (!isObject(value) && candidates.length === 0) return null;
  const channels = readList(row.channels, parseEventChannel);
  const single = parseEventChannel(row.channel);
  // The single channel goes to the front of the list, unless its stream is already there; then the
  // list keeps its order.
  if (single && !channels.some(({ streamId }) => streamId === single.streamId)) channels.unshift(single);
  // A status text that is not in the table, or is missing, reads as "unknown".
  return {
    status: BROADCAST_STATUSES.find((status) => BROADCAST_STATUS_TEXTS[status] === row.status) ?? 'unknown',
    channels,
    missing: readList(row.missing, nameOf),
    candidates,
    reason: trimmedOrNull(row.reason),
  };
}

/** Broadcasters come as names or as objects. */
function nameOf(value: unknown) {
  // A bare value is wrapped as a name, so "TF1" and { name: "TF1" } read alike.
  const { name }: Api.Unread<Api.BroadcastCandidate> = isObject(value) ? value : { name: value };
  return trimmedOrNull(name);
}

function parseCandidate(value: unknown): BroadcastCandidate | null {
  const name = nameOf(value);
  if (!name) return null;
  const { country, confidence }: Api.Unread<Api.BroadcastCandidate> = rowOf(value);
  return {
    name,
    country: trimmedOrNull(country),
    confidence: realOf(confidence),
  };
}

/**
 * Accepts the goals directly on the row or nested under score. The minute and the status are read
 * from the outer row in both cases.
 */
function parseScore(value: unknown): LiveScore | null {
  const row: Api.Unread<Api.Score> = rowOf(value);
  const goals: Api.Unread<Api.Score> = isObject(row.score) ? row.score : row;
  const home = wholeNumberOf(goals.home);
  const away = wholeNumberOf(goals.away);
  const minute = wholeNumberOf(row.minute);
  // Half a score counts only with a minute: home 2 alone gives null, while home 2 at minute 67 is
  // kept with away as null.
  if ((home === null || away === null) && minute === null) return null;
  return { home, away, minute, status: trimmedOrNull(row.status) };
}

/** The backend groups the events by day. Screens group them anew, by the device's clock. */
export function parseAgenda(value: unknown): Agenda {
  const row: Api.Unread<Api.Agenda> = rowOf(value);
  return {
    entries: objectsOf(row.buckets).flatMap(({ events }: Api.Unread<Api.Agenda['buckets'][number]>) =>
      readList(events, parseAgendaEntry),
    ),
    suggestions: readList(row.suggestions, parseAgendaSuggestion),
  };
}

export function parseAgendaEntry(value: unknown): AgendaEntry | null {
  const row: Api.Unread<Api.AgendaEvent> = rowOf(value);
  // The agenda row is itself the event, with followedBy added, so the same row is read twice.
  const event = parseSportsEvent(row);
  if (!event) return null;
  return {
    event,
    followedBy: objectsOf(row.followedBy).flatMap((follow: Api.Unread<Api.FollowedBy>) => {
      // A follow without a name is left out, but one without an id stays and can still be matched
      // by its name.
      const name = trimmedOrNull(follow.name);
      const entityType = trimmedOrNull(follow.entityType) ?? 'team';
      return name ? [{ name, followId: trimmedOrNull(follow.followId), entityType }] : [];
    }),
  };
}

function parseAgendaSuggestion(value: unknown): AgendaSuggestion | null {
  const row: Api.Unread<Api.AgendaSuggestion> = rowOf(value);
  const id = trimmedOrNull(row.id);
  const title = trimmedOrNull(row.title);
  if (!id || !title) return null;
  return {
    id,
    type: trimmedOrNull(row.type) ?? '',
    title,
    date: timeOf(row.date),
    tmdbId: positiveIntOf(row.tmdbId),
    posterPath: trimmedOrNull(row.posterPath),
  };
}

/**
 * Needs an id and a name; the rest has defaults. A missing sport becomes "other", which lets
 * concernsFollow match this follow by name in any sport. Flags are false unless sent as true,
 * except hasSchedule, which is true unless sent as false.
 */
export function parseFollowEntity(value: unknown): FollowEntity | null {
  const row: Api.Unread<Api.Follow> = rowOf(value);
  const id = trimmedOrNull(row.id);
  const name = trimmedOrNull(row.name);
  if (!id || !name) return null;
  const settings: Api.Unread<Api.FollowSettings> = rowOf(row.settings);
  const meta: Api.Unread<Api.Follow['meta']> = rowOf(row.meta);
  return {
    id,
    legacy: row.legacy === true,
    entityType: trimmedOrNull(row.entityType) ?? 'team',
    sport: trimmedOrNull(row.sport) ?? 'other',
    source: trimmedOrNull(row.source) ?? 'thesportsdb',
    externalId: trimmedOrNull(row.externalId),
    name,
    badgeUrl: trimmedOrNull(row.badgeUrl),
    settings: {
      alertBefore: 'alertBefore' in settings ? wholeNumberOf(settings.alertBefore) : DEFAULT_ALERT_MINUTES,
      alertStart: settings.alertStart === true,
      finalScore: settings.finalScore === true,
    },
    leagueName: trimmedOrNull(meta.leagueName),
    teamName: trimmedOrNull(meta.teamName),
    hasSchedule: row.hasSchedule !== false,
  };
}

export function parseFollowSuggestion(value: unknown): FollowSuggestion | null {
  const row: Api.Unread<Api.FollowSuggestion> = rowOf(value);
  // The four fields that identify a suggestion are read together, and lacking any one of them
  // drops it.
  const [entityType, sport, externalId, name] = [row.entityType, row.sport, row.externalId, row.name].map(
    trimmedOrNull,
  );
  if (!entityType || !sport || !externalId || !name) return null;
  return {
    entityType,
    sport,
    source: trimmedOrNull(row.source) ?? 'thesportsdb',
    externalId,
    name,
    badgeUrl: trimmedOrNull(row.badgeUrl),
    country: trimmedOrNull(row.country),
    label: trimmedOrNull(row.label),
    meta: rowOf(row.meta),
    followed: row.followed === true,
    followId: trimmedOrNull(row.followId),
    reason: isObject(row.reason) ? readReason(row.reason) : null,
  };
}

const readReason = ({ code, channel, follow }: Api.Unread<Api.FollowSuggestion['reason']>) => ({
  code: trimmedOrNull(code),
  channel: trimmedOrNull(channel),
  follow: trimmedOrNull(follow),
});

export function parseMatchDetail(value: unknown): MatchDetail | null {
  const row: Api.Unread<Api.MatchDetail> = rowOf(value);
  // The id only proves that there is a detail to read; it is not part of the result.
  if (!trimmedOrNull(row.id)) return null;
  const competition: Api.Unread<Api.MatchDetail['competition']> = rowOf(row.competition);
  const form: Api.Unread<Api.MatchDetail['form']> = rowOf(row.form);
  // The score is wrapped anew so that parseScore can attach the match's minute to it. Its status
  // is therefore null.
  return {
    venue: trimmedOrNull(row.venue),
    round: trimmedOrNull(competition.round) ?? trimmedOrNull(row.round),
    referee: trimmedOrNull(row.referee),
    kickoff: timeOf(row.kickoff),
    competitionName: trimmedOrNull(competition.name),
    competitionLogoUrl: trimmedOrNull(competition.logoUrl),
    homeForm: readFormList(form.home),
    awayForm: readFormList(form.away),
    followed: objectsOf(row.why).flatMap(
      ({ name }: Api.Unread<Api.MatchDetail['why'][number]>) => trimmedOrNull(name) ?? [],
    ),
    broadcast: parseBroadcast(row.broadcast),
    score: isObject(row.score) ? parseScore({ score: row.score, minute: row.minute }) : null,
    minute: wholeNumberOf(row.minute),
  };
}

/**
 * Filters before it cuts, so an unreadable result does not use up one of the five places: w, D, x,
 * L, W, W, D becomes W, D, L, W, W.
 */
const readFormList = (value: unknown) =>
  readList(value, trimmedOrNull)
    .map((result) => result.toUpperCase())
    .filter((result): result is FormResult => /^[WDL]$/.test(result))
    .slice(0, 5);

/** Reads the `liveHero` of the home's feed. */
export function parseAgendaHighlight(value: unknown): AgendaHighlight | null {
  const row: Api.Unread<Api.LiveHero> = rowOf(value);
  const event = parseSportsEvent(row.event);
  const keepUntil = timeOf(row.keepUntil) ?? timeOf(row.endsAt);
  // Without a readable event there is no highlight, whatever else the row holds.
  return event && { reason: trimmedOrNull(row.reason) ?? 'major', event, keepUntil };
}

/** Reads the `tonight` of the home's feed, which is a list or an object with `items`. */
export const parseTonight = (value: unknown) =>
  readList(isObject(value) ? value.items : value, parseTonightEpisode);

function parseTonightEpisode(value: unknown): TonightEpisode | null {
  const row: Api.Unread<Api.TonightItem> = rowOf(value);
  const id = trimmedOrNull(row.id);
  const kind = trimmedOrNull(row.kind);
  const startsAt = timeOf(row.startsAt);
  if (!id) return null;
  if (kind === 'live_event' || kind === 'agenda') {
    // The two kinds keep their event under different keys: "agenda" under item, "live_event" under
    // event. The item's own start time goes before the event's.
    const event = parseSportsEvent(kind === 'agenda' ? row.item : row.event);
    return event && { kind, id, event, startsAt: startsAt ?? event.startsAt };
  }
  // Items of an unknown kind give null, and readList drops them from the list.
  if (kind !== 'episode') return null;
  return {
    kind,
    id,
    startsAt,
    title: trimmedOrNull(row.title),
    seriesName: trimmedOrNull(row.seriesName),
    tmdbId: positiveIntOf(row.tmdbId),
    seasonNumber: wholeNumberOf(row.seasonNumber),
    episodeNumber: wholeNumberOf(row.episodeNumber),
    posterPath: trimmedOrNull(row.posterPath),
    isAvailableInPlaylist: row.isAvailableInPlaylist === true,
  };
}
