import { ChangeNotifier } from '#core/change_notifier.ts';
import { Resource } from '#core/resource.ts';
import { Failure } from '#platform/contract.ts';
import type { AgendaSnapshotFile } from './agenda_snapshot.ts';
import type { DiscoveryClient, DiscoveryResult } from './discovery_client.ts';
import { type Agenda, agendaEntries, type FollowEntity } from './records.ts';
import type { TeamCrestCache } from './team_crest_cache.ts';

export interface AgendaScope {
  readonly userId: string;
  readonly profileId: string | null;
  readonly playlistId: string | null;
}

export interface AgendaStoreOptions {
  discovery: Pick<DiscoveryClient, 'fetchAgenda' | 'fetchFollows'>;
  crests: Pick<TeamCrestCache, 'learnCrestsFromFollows' | 'learnCrestsFromEvents'>;
  snapshot: AgendaSnapshotFile;
  /** Null while nobody is signed in. */
  scope: () => AgendaScope | null;
}

export const AGENDA_FRESH_MS = 300_000;
const FOLLOWS_AGENDA_MS = 30 * 86_400_000;
const NO_FOLLOWS: readonly FollowEntity[] = [];

const agendaScopeKey = ({ userId, profileId, playlistId }: AgendaScope) =>
  [userId, profileId ?? '-', playlistId ?? '-'].join('|');

/** Turns a result into what a `Resource` expects. */
export function valueOrThrow<Value>({ value, error }: DiscoveryResult<Value>) {
  if (value === null) throw new Failure('unavailable', error ?? 'not offered');
  return value;
}

/**
 * The viewer's follows and their agenda. Every getter answers for the present user, profile and playlist only, so
 * another playlist's channels never show. No operation rejects.
 */
export class AgendaStore extends ChangeNotifier {
  #revision = 0;
  #unavailable = false;
  readonly #agenda: Resource<Agenda, AgendaScope>;
  readonly #followsAgenda: Resource<Agenda, AgendaScope>;
  readonly #follows: Resource<readonly FollowEntity[], Omit<AgendaScope, 'playlistId'>>;

  constructor(private readonly options: AgendaStoreOptions) {
    super();
    const { discovery, crests, scope } = options;
    this.#agenda = new Resource({
      scope,
      maxAgeMs: AGENDA_FRESH_MS,
      stored: this.#storedPart('agenda'),
      fetch: async ({ playlistId }, signal) => {
        const result = await discovery.fetchAgenda(playlistId, undefined, signal);
        if (result.error === null) this.#unavailable = result.unavailable;
        void crests.learnCrestsFromEvents(agendaEntries(result.value).map(({ event }) => event));
        return valueOrThrow(result);
      },
    });
    this.#followsAgenda = new Resource({
      scope,
      maxAgeMs: AGENDA_FRESH_MS,
      async fetch({ playlistId }, signal) {
        const from = Date.now();
        return valueOrThrow(
          await discovery.fetchAgenda(playlistId, { from, to: from + FOLLOWS_AGENDA_MS }, signal),
        );
      },
    });
    this.#follows = new Resource({
      scope() {
        const viewer = scope();
        return viewer && { userId: viewer.userId, profileId: viewer.profileId };
      },
      maxAgeMs: AGENDA_FRESH_MS,
      stored: this.#storedPart('follows'),
      fetch: async (_, signal) => valueOrThrow(await discovery.fetchFollows(signal)),
    });
    this.#follows.subscribe(() => crests.learnCrestsFromFollows(this.follows));
    for (const resource of this.#resources)
      resource.subscribe(() => {
        this.#revision++;
        this.notifyListeners();
      });
  }

  /** Increases with every change. */
  get revision() {
    return this.#revision;
  }
  /** The coming week. Null until it has been restored or fetched. */
  get agenda() {
    return this.#agenda.value ?? null;
  }
  /** The coming 30 days, after `loadFollowsAgenda`. */
  get followsAgenda() {
    return this.#followsAgenda.value ?? null;
  }
  get follows() {
    return this.#follows.value ?? NO_FOLLOWS;
  }
  get isLoading() {
    return this.#agenda.isLoading;
  }
  /** The backend does not offer an agenda. */
  get unavailable() {
    return this.#unavailable;
  }
  /** The last load of the agenda failed. A new load clears it. */
  get failed() {
    const { state } = this.#agenda;
    return !this.#unavailable && !this.isLoading && 'failure' in state && state.failure !== null;
  }

  /** Shows the snapshot, then fetches what is missing or older than five minutes. */
  async ensureAgenda() {
    await Promise.all([this.#agenda.load(), this.#follows.load()]);
  }

  /** Fetches whatever the age. Callers of the same scope share a running load. */
  loadAgenda() {
    this.#agenda.invalidate();
    this.#follows.invalidate();
    return this.ensureAgenda();
  }

  refreshFollows() {
    return this.#follows.refresh();
  }

  async loadFollowsAgenda() {
    await this.#followsAgenda.load();
    return this.followsAgenda;
  }

  /** Call these three after the backend has agreed. `replaceFollow` also serves optimistic changes and their undoing. */
  putFollowFirst(follow: FollowEntity) {
    this.#changeFollows((follows) => [follow, ...follows.filter(({ id }) => id !== follow.id)]);
  }
  dropFollow(followId: string) {
    this.#changeFollows((follows) => follows.filter(({ id }) => id !== followId));
  }
  replaceFollow(follow: FollowEntity) {
    this.#follows.update((follows) => follows.map((held) => (held.id === follow.id ? follow : held)));
  }

  /** Cancels the running loads and drops what belongs to the playlist. */
  resetForPlaylist() {
    this.#agenda.reset();
    this.#followsAgenda.reset();
  }
  reset() {
    for (const resource of this.#resources) resource.reset();
  }
  /** Also removes the snapshot. */
  async clear() {
    this.reset();
    await this.options.snapshot.delete();
  }

  override dispose() {
    for (const resource of this.#resources) resource.dispose();
    super.dispose();
  }

  get #resources() {
    return [this.#agenda, this.#followsAgenda, this.#follows];
  }

  /** Other follows bring other matches, so both agendas expire, and a response that is under way is out of date. */
  #changeFollows(change: (follows: readonly FollowEntity[]) => readonly FollowEntity[]) {
    if (this.#follows.value || this.#follows.isLoading) this.#follows.update(change);
    else void this.#follows.refresh();
    for (const agenda of [this.#agenda, this.#followsAgenda])
      if (agenda.isLoading) void agenda.refresh();
      else agenda.invalidate();
  }

  /** Agenda and follows share one snapshot. A restored part counts as stale, so that it is fetched again. */
  #storedPart<Name extends 'agenda' | 'follows'>(name: Name) {
    return {
      read: async () => {
        const scope = this.options.scope();
        const snapshot = scope && (await this.options.snapshot.read(agendaScopeKey(scope)));
        return snapshot && { value: snapshot[name], ageMs: Number.POSITIVE_INFINITY };
      },
      write: async () => {
        // A resource stores its new value just before it shows it.
        await Promise.resolve();
        const scope = this.options.scope();
        const { agenda, follows } = this;
        if (scope && agenda && !this.failed)
          await this.options.snapshot.save(agendaScopeKey(scope), { agenda, follows });
      },
    };
  }
}
