import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { trackLabels } from './track_labels.ts';
import { ownSubtitles } from './track_memory.ts';

/** One option of a list, shared by both layouts. */
export interface Choice {
  readonly key: string;
  readonly label: string;
  readonly detail?: string | undefined;
  readonly isChosen: boolean;
  readonly isBusy?: boolean;
  readonly choose: () => void;
}

/** A channel is opened again for another sound. Until its tracks are there, the last ones stay, and so does the focus. */
function useTracks(page: PlayerScreenState, kind: 'audioTracks' | 'subtitleTracks') {
  const tracks = useNotifier(page.engine, ({ state }) => state[kind]);
  const isOpening = useNotifier(page.engine, ({ state }) => state.isBuffering);
  const [last, setLast] = useState(tracks);
  if (tracks === last || (isOpening && tracks.length === 0)) return last;
  setLast(tracks);
  return tracks;
}

export function useAudioChoices(page: PlayerScreenState): Choice[] {
  const tracks = useTracks(page, 'audioTracks');
  const selected = useNotifier(page.engine, ({ state }) => state.selected.audio);
  /** What is heard once the channel has been opened again. */
  const [next, setNext] = useState<string | null>(null);
  const labels = trackLabels(tracks);
  return tracks.map((track, at) => ({
    key: track.id,
    label: labels[at]!,
    isChosen: track.id === (selected ?? next),
    choose() {
      setNext(track.id);
      page.parts.tracks.chooseAudio(track, tracks);
    },
  }));
}

/** The stream's own subtitles, after "off". Downloaded files are listed by `useDownloadedChoices`. */
export function useSubtitleChoices(page: PlayerScreenState): Choice[] {
  const { t } = useTranslation();
  const tracks = useTracks(page, 'subtitleTracks');
  const selected = useNotifier(page.engine, ({ state }) => state.selected.subtitle);
  const own = ownSubtitles({ subtitleTracks: tracks });
  const labels = [t('playerControls.subtitlesOff'), ...trackLabels(own)];
  return [null, ...own].map((track, at) => ({
    key: track?.id ?? 'off',
    label: labels[at]!,
    isChosen: (track?.id ?? null) === selected,
    choose: () => page.parts.tracks.chooseSubtitle(track, own),
  }));
}

export const SPEEDS: readonly number[] = [0.5, 0.75, 1, 1.25, 1.5, 2];

export function useSpeedChoices({ engine }: PlayerScreenState): Choice[] {
  const { t } = useTranslation();
  const speed = useNotifier(engine, ({ state }) => state.speed);
  return SPEEDS.map((factor) => ({
    key: String(factor),
    label: speedLabel(factor),
    ...(factor === 1 && { detail: t('playerControls.normalSpeed') }),
    isChosen: factor === speed,
    choose: () => engine.setSpeed(factor),
  }));
}

/** "1x", "1.25x", "2.0x" */
export const speedLabel = (speed: number) => `${speed === 1 || speed % 1 ? speed : speed.toFixed(1)}x`;
