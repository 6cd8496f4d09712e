/*
 * Hands the page straight to PlainControls and adds nothing of its own.
 */
import { PlainControls } from '../page/plain_controls.tsx';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

export const TvLiveControls = ({ page }: { page: PlayerScreenState }) => <PlainControls page={page} />;
