import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Latest } from '#core/latest.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import type { AddFailureStats } from '#features/engagement';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { usePlaylists } from '../playlist_services.ts';
import type { Playlist } from '../services/playlist.ts';
import type { PlaylistDraft } from '../services/playlist_draft.ts';

/** How long the screen waits for the new playlist's content. The rest loads behind the next screen. */
const FILLING_MS = 5000;
const SHOWN_ADDED_MS = 250;

export type AddingState =
  | {
      kind: 'idle';
      error: string | null;
      isFindingOut: boolean;
      /** The same playlist with encryption, or without it, where that may work. */
      otherDraft: PlaylistDraft | null;
    }
  | { kind: 'checking' }
  | { kind: 'added' };

const idle = (
  error: string | null = null,
  { isFindingOut = false, otherDraft = null as PlaylistDraft | null } = {},
): AddingState => ({ kind: 'idle', error, isFindingOut, otherDraft });

/**
 * Shared by the forms that add a playlist: runs one attempt at a time and holds its error message. The next
 * screen may need the playlist's content; a step of the set-up wizard does not wait for it.
 */
export function useAddingPlaylist(onAdded: (playlist: Playlist) => void, { isStep }: { isStep: boolean }) {
  const { t } = useTranslation();
  const { playlistAdder } = usePlaylists();
  const screen = useScreen();
  const [state, setState] = useState(() => idle());
  const [stats, setStats] = useState<AddFailureStats>({ failures: 0, lastErrorCode: null });
  const [attempts] = useState(() => new Latest());

  const showError = (error: string | null) => {
    if (error) mediumHaptic();
    setState((before) => {
      if (before.kind !== 'idle' || before.error === error) return before;
      return idle(error);
    });
  };
  const add = async (draft: PlaylistDraft) => {
    const attempt = attempts.next();
    setState({ kind: 'checking' });
    lightHaptic();
    const outcome = await playlistAdder.add(draft);
    if (!screen.isMounted()) return;
    if (outcome.kind === 'added') {
      setState({ kind: 'added' });
      lightHaptic();
      if (outcome.hasFallenBack)
        showSnackBar(screen, t('error.PLAYLIST_XTREAM_FELL_BACK_TO_M3U'), { durationMs: 4000 });
      if (!isStep) await waitAtMost(FILLING_MS, outcome.ready, undefined);
      await pause(SHOWN_ADDED_MS);
      if (screen.isMounted()) onAdded(outcome.playlist);
      return;
    }
    const { error, errorCode } = outcome;
    setStats((before) => ({
      failures: before.failures + 1,
      lastErrorCode: errorCode ?? before.lastErrorCode,
    }));
    mediumHaptic();
    setState(idle(error, { isFindingOut: true }));
    const diagnosis = await outcome.diagnosis;
    if (diagnosis && attempt.isCurrent)
      setStats((before) => ({ ...before, lastErrorCode: diagnosis.errorCode }));
    // The diagnosis is dropped if the viewer has typed more or tried again.
    if (attempt.isCurrent)
      setState((now) =>
        now.kind === 'idle' && now.error === error
          ? idle(diagnosis?.error ?? error, { otherDraft: diagnosis?.otherDraft ?? null })
          : now,
      );
  };
  return { state, stats, isBusy: state.kind !== 'idle', add, showError };
}

/** How a form tells the set-up wizard what only the form knows. `playlistAdder.findings` has the rest. */
export type ReportFormAction = (
  action: 'paste' | 'form_invalid' | 'feedback_open' | 'phone_input',
  detail?: PlaylistDraft['type'],
) => void;
