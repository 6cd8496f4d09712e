import { useEffect, useState } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { type AgendaEntry, entryOfEvent, type FollowEntity, type SportsEvent } from '../data/records.ts';
import { followOfMatch, followTarget } from './follow_matching.ts';

/**
 * What the viewer follows. A match also opens from the home and the search, before the agenda has loaded it. None are
 * known while `areAwaited`.
 */
function useFollows() {
  const { agendaStore } = useAgenda();
  useEffect(() => void agendaStore.loadFollows(), [agendaStore]);
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const areAwaited = useNotifier(
    agendaStore,
    ({ followsState: { kind } }) => kind === 'idle' || kind === 'loading',
  );
  return { follows, areAwaited };
}

/**
 * What a match page offers to follow. `offer` is "none" when nobody knows the team. Without an answer it can be followed
 * all the same: then the team is searched for again.
 */
export function useMatchFollow(entry: AgendaEntry) {
  const { followEditor } = useAgenda();
  const { follows, areAwaited } = useFollows();
  const target = followTarget(entry, follows);
  const sport = entry.event.sport ?? 'football';
  const { entityType, name } = target ?? {};
  const key = `${entityType} ${name} ${sport}`;
  const [found, setFound] = useState<{ key: string; candidate: FollowCandidate }>();
  const [isFollowing, setIsFollowing] = useState(false);
  useEffect(() => {
    let isCurrent = true;
    if (!areAwaited && entityType && name)
      void followEditor
        .findCandidate({ entityType, name }, sport)
        .then((candidate) => isCurrent && setFound({ key, candidate }));
    return () => {
      isCurrent = false;
    };
  }, [followEditor, areAwaited, entityType, name, sport, key]);
  const candidate = !areAwaited && found?.key === key ? found.candidate : 'searching';

  /** Returns null when it failed, which the viewer is told. */
  async function follow(): Promise<FollowEntity | null> {
    if (!target) return null;
    setIsFollowing(true);
    const added = await followEditor.followTarget(target, sport);
    setIsFollowing(false);
    return added;
  }
  const offer = candidate === 'searching' ? candidate : candidate === 'nobody' ? 'none' : 'open';
  const offered = typeof candidate === 'string' ? target : candidate;
  return { target, offered, offer: target || areAwaited ? offer : null, isFollowing, follow };
}

type FollowCandidate = Awaited<ReturnType<ReturnType<typeof useAgenda>['followEditor']['findCandidate']>>;

/**
 * Whether the page of a coming match can probably remind the viewer of it, perhaps once they follow one of its teams.
 * Goes by what the device knows. Only that page searches for the team.
 */
export function useCanRemind(event: SportsEvent) {
  const entry = entryOfEvent(event);
  const { follows } = useFollows();
  return followOfMatch(entry, follows) !== null || followTarget(entry, follows) !== null;
}
