import { EventStream } from '#core/event_stream.ts';
import type { AgendaStore } from '../data/agenda_store.ts';
import type { DiscoveryClient } from '../data/discovery_client.ts';
import type { FollowEntity, FollowSettings, FollowSuggestion } from '../data/records.ts';
import { type FollowTarget, pickFollowCandidate } from './follow_matching.ts';

export interface FollowEditorOptions {
  discovery: Pick<DiscoveryClient, 'addFollow' | 'removeFollow' | 'updateFollowSettings' | 'searchFollows'>;
  /** Null when the follows are those of a profile that is not the active one. */
  store: Pick<AgendaStore, 'putFollowFirst' | 'dropFollow' | 'replaceFollow'> | null;
  removeFavouriteTeam: (id: string) => Promise<boolean>;
  /** Identifies the user and profile whose follows are being edited. */
  viewer: () => string;
  /** Tells the viewer, who may have left the screen, that a change did not hold. */
  onRefused: (change: FollowChange) => void;
}
export type FollowChange = 'follow' | 'alert' | 'other';

export const ALERT_MINUTES = 15;
const LEGACY_TEAM = 'legacy:team:';

/**
 * Changes follows on the backend and keeps the store in step, even if the screen has closed. Nothing rejects.
 */
export class FollowEditor {
  /** What the viewer no longer wants to follow, at once. */
  readonly removals = new EventStream<FollowEntity>();
  readonly #saving = new Set<string>();
  readonly #candidates = new Map<string, FollowSuggestion | 'nobody'>();

  constructor(private readonly options: FollowEditorOptions) {}

  /** An event names its teams but not their ids, so the team is searched for first. */
  async findCandidate(
    target: FollowTarget,
    sport: string,
  ): Promise<FollowSuggestion | 'nobody' | 'unanswered'> {
    const key = `${target.entityType} ${target.name} ${sport}`;
    const known = this.#candidates.get(key);
    if (known !== undefined) return known;
    const { value: results, unavailable } = await this.options.discovery.searchFollows(target.name);
    if (!results) return unavailable ? 'nobody' : 'unanswered';
    const candidate = pickFollowCandidate(results, target, sport) ?? 'nobody';
    this.#candidates.set(key, candidate);
    return candidate;
  }

  /** Returns null when it failed. */
  async followTarget(target: FollowTarget, sport: string) {
    const refuse = this.#refusalOf('follow');
    const candidate = await this.findCandidate(target, sport);
    return typeof candidate === 'string' ? refuse() : ((await this.#send(candidate)) ?? refuse());
  }

  /** Returns null when it failed. `badgeUrl` stands in if the backend knows no badge. */
  async follow(request: FollowSuggestion, badgeUrl = request.badgeUrl): Promise<FollowEntity | null> {
    const refuse = this.#refusalOf('follow');
    return (await this.#send(request, badgeUrl)) ?? refuse();
  }

  async #send(request: FollowSuggestion, badgeUrl = request.badgeUrl) {
    const ownStore = this.#ownStore();
    const { value } = await this.options.discovery.addFollow(request);
    if (!value) return null;
    const follow = { ...value, badgeUrl: value.badgeUrl ?? badgeUrl };
    ownStore()?.putFollowFirst(follow);
    return follow;
  }

  /** One by one, while the viewer stays the same. */
  async followAll(requests: readonly FollowSuggestion[]) {
    const { viewer } = this.options;
    const owner = viewer();
    const refuse = this.#refusalOf('follow');
    let isRefused = false;
    for (const request of requests) if (viewer() === owner && !(await this.#send(request))) isRefused = true;
    if (isRefused) refuse();
  }

  async unfollow(follow: FollowEntity) {
    this.removals.add(follow);
    const { id, legacy } = follow;
    const { discovery, removeFavouriteTeam } = this.options;
    const ownStore = this.#ownStore();
    const refuse = this.#refusalOf('other');
    // The list of favourite teams tells of its refusals itself.
    const isTeam = legacy && id.startsWith(LEGACY_TEAM);
    const isRemoved = isTeam
      ? await removeFavouriteTeam(id.slice(LEGACY_TEAM.length))
      : !legacy && (await discovery.removeFollow(id));
    if (isRemoved) ownStore()?.dropFollow(id);
    else if (!isTeam) refuse();
    return isRemoved;
  }

  isSaving({ id }: FollowEntity) {
    return this.#saving.has(id);
  }

  /**
   * The store shows the change at once and takes it back on failure, when the result is null. A follow takes
   * one change at a time, because undoing an earlier one would otherwise undo a later one too.
   */
  async saveFollowSettings(follow: FollowEntity, changes: Partial<FollowSettings>) {
    if (follow.legacy || this.isSaving(follow)) return null;
    const ownStore = this.#ownStore();
    const refuse = this.#refusalOf('alertBefore' in changes ? 'alert' : 'other');
    this.#saving.add(follow.id);
    ownStore()?.replaceFollow(withSettings(follow, changes));
    const { value } = await this.options.discovery.updateFollowSettings(follow.id, changes);
    this.#saving.delete(follow.id);
    const saved = value && { ...value, badgeUrl: value.badgeUrl ?? follow.badgeUrl };
    ownStore()?.replaceFollow(saved ?? follow);
    if (!saved) refuse();
    return saved;
  }

  async toggleMatchAlert(follow: FollowEntity) {
    const alertBefore = hasMatchAlert(follow) ? null : ALERT_MINUTES;
    return (await this.saveFollowSettings(follow, { alertBefore })) !== null;
  }

  /** The returned function tells of a refusal only while the viewer is still the same. */
  #refusalOf(change: FollowChange) {
    const { viewer, onRefused } = this.options;
    const owner = viewer();
    return () => {
      if (viewer() === owner) onRefused(change);
      return null;
    };
  }

  /** The returned function gives the store only while the viewer is still the same. */
  #ownStore() {
    const { viewer, store } = this.options;
    const owner = viewer();
    return () => (viewer() === owner ? store : null);
  }
}

export const hasMatchAlert = ({ settings }: FollowEntity) => settings.alertBefore !== null;

export const withSettings = (follow: FollowEntity, changes: Partial<FollowSettings>): FollowEntity => ({
  ...follow,
  settings: { ...follow.settings, ...changes },
});
