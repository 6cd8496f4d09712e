/*
 * Draws one of the player's television lists, picked by its key in LISTS, on a dark layer that
 * scrolls when the list is too long. What a list reports through `flash` is kept in state and
 * shown in the status paragraph below it.
 */
import { useState } from 'react';
import type { PlayerScreenState } from '../../../src/features/player/page/player_screen_state.ts';
import { TvDelayPanel } from '../../../src/features/player/tracks/remote/tv_delay_panel.tsx';
import { TvOptionList } from '../../../src/features/player/tracks/remote/tv_option_list.tsx';
import { TvTrackColumns, TvTrackPanel } from '../../../src/features/player/tracks/remote/tv_track_lists.tsx';
import { useSpeedChoices } from '../../../src/features/player/tracks/track_choices.ts';

const LISTS = { columns: TvTrackColumns, panel: TvTrackPanel, speed: SpeedList, delays: TvDelayPanel };
/**
 * Taken from the keys of LISTS, so a new entry there is a valid name at once.
 */
export type TvListName = keyof typeof LISTS;

/** One list of a television over the player, as its controls show it. */
export function TvLists({ page, name }: { page: PlayerScreenState; name: TvListName }) {
  const List = LISTS[name];
  const [told, setTold] = useState('');
  return (
    <div style={{ position: 'absolute', inset: 0, padding: 60, background: '#000c', overflowY: 'auto' }}>
      <List page={page} flash={setTold} />
      <p role="status">{told}</p>
    </div>
  );
}

/**
 * A component of its own, so that the hook runs only while the speed list is the one shown.
 */
function SpeedList({ page }: { page: PlayerScreenState }) {
  return <TvOptionList choices={useSpeedChoices(page)} />;
}
