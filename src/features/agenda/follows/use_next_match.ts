import { useEffect } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { nextMatchForFollow } from '../data/next_match.ts';
import type { FollowEntity, SportsEvent } from '../data/records.ts';

export type NextMatch =
  | { readonly kind: 'known'; readonly event: SportsEvent }
  /** "none" is what the backend says. */
  | { readonly kind: 'none' | 'loading' | 'failed' };

/** The match of a follow that is running or comes next in the 31 days from today. */
export function useNextMatch(follow: FollowEntity | null): NextMatch {
  const { agendaStore } = useAgenda();
  const state = useNotifier(agendaStore, (store) => store.stateOf('month'));
  const id = follow?.id;
  useEffect(() => {
    if (id) void agendaStore.ensureAgenda('month');
  }, [agendaStore, id]);
  const next = follow && nextMatchForFollow(agendaStore.agendaOf('month'), follow);
  if (next) return { kind: 'known', event: next.event };
  if (state.kind === 'failed' || (state.kind === 'ready' && state.failure)) return { kind: 'failed' };
  return { kind: state.kind === 'ready' && !state.isRefreshing ? 'none' : 'loading' };
}
