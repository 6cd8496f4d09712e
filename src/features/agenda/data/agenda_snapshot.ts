import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Files } from '#platform/platform.ts';
import { BROADCAST_STATUS_TEXTS, parseAgenda, parseFollowEntity, readList } from './read_records.ts';
import type { Agenda, EventChannel, FollowEntity, SportsEvent } from './records.ts';

const PATH = 'cache/tv_agenda_snapshot_v1.json';
const MAX_AGE_MS = 6 * HOUR_MS;

interface Snapshot {
  readonly agenda: Agenda;
  readonly follows: readonly FollowEntity[];
}

/**
 * The last agenda and follows on disk, so that the television's agenda appears at once. No operation rejects.
 */
export class AgendaSnapshotFile {
  /** Changes run in order, so that a slow save cannot bring back a deleted file. */
  #lastChange: Promise<unknown> = Promise.resolve();

  constructor(private readonly files: Pick<Files, 'read' | 'write' | 'delete'>) {}

  async read(scope: string): Promise<Snapshot | null> {
    await this.#lastChange;
    const stored = await this.files
      .read(PATH)
      .then((bytes) => rowOf(JSON.parse(new TextDecoder().decode(bytes))))
      // A missing or damaged snapshot only means waiting for the backend.
      .catch(() => null);
    if (stored?.scope !== scope) return null;
    if (!isYoungerThan(MAX_AGE_MS, Date.parse(String(stored.savedAt)))) return null;
    return { agenda: parseAgenda(stored.agenda), follows: readList(stored.follows, parseFollowEntity) };
  }

  save(scope: string, { agenda, follows }: Snapshot) {
    const text = JSON.stringify({
      v: 1,
      scope,
      savedAt: new Date().toISOString(),
      agenda: agendaToJson(agenda),
      follows: follows.map(followToJson),
    });
    return this.#change(() => this.files.write(PATH, new TextEncoder().encode(text)));
  }

  delete() {
    return this.#change(() => this.files.delete(PATH));
  }

  #change(run: () => Promise<unknown>) {
    this.#lastChange = this.#lastChange.then(run).catch(ignoreExpectedFailure);
    return this.#lastChange;
  }
}

const dateToJson = (time: number | null) => (time === null ? null : new Date(time).toISOString());
const channelToJson = ({ probable: _, ...channel }: EventChannel) => channel;

/** In the backend's format, which `parseAgenda` reads. */
const agendaToJson = ({ entries, suggestions }: Agenda) => ({
  buckets: [{ events: entries.map(({ event, ...entry }) => ({ ...eventToJson(event), ...entry })) }],
  suggestions: suggestions.map((suggestion) => ({ ...suggestion, date: dateToJson(suggestion.date) })),
});

function eventToJson({ home, away, homeBadgeUrl, awayBadgeUrl, leagueId, broadcast, ...event }: SportsEvent) {
  return {
    ...event,
    teams: { home, away, homeBadgeUrl, awayBadgeUrl },
    startsAt: dateToJson(event.startsAt),
    endsAt: dateToJson(event.endsAt),
    competition: { leagueId },
    channels: event.channels.map(channelToJson),
    broadcast: broadcast && {
      status: BROADCAST_STATUS_TEXTS[broadcast.status],
      channels: broadcast.channels.map(channelToJson),
      missing: broadcast.missing,
      candidates: broadcast.candidates,
      reason: broadcast.reason,
    },
  };
}

const followToJson = ({ leagueName, teamName, ...follow }: FollowEntity) => ({
  ...follow,
  meta: { leagueName, teamName },
});
