import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { trackLabels } from './track_labels.ts';

/** One option of a list, shared by both layouts. */
export interface Choice {
  readonly key: string;
  readonly label: string;
  readonly detail?: string | undefined;
  readonly isChosen: boolean;
  readonly isBusy?: boolean;
  readonly choose: () => void;
}

export function useAudioChoices(page: PlayerScreenState): Choice[] {
  const tracks = useNotifier(page.engine, ({ state }) => state.audioTracks);
  const selected = useNotifier(page.engine, ({ state }) => state.selected.audio);
  const labels = trackLabels(tracks);
  return tracks.map((track, at) => ({
    key: track.id,
    label: labels[at]!,
    isChosen: track.id === selected,
    choose: () => page.parts.tracks.chooseAudio(track),
  }));
}

/** The stream's own subtitles, after "off". Downloaded files are listed by `useDownloadedChoices`. */
export function useSubtitleChoices(page: PlayerScreenState): Choice[] {
  const { t } = useTranslation();
  const tracks = useNotifier(page.engine, ({ state }) => state.subtitleTracks);
  const selected = useNotifier(page.engine, ({ state }) => state.selected.subtitle);
  const own = tracks.filter(({ isExternal }) => !isExternal);
  const labels = [t('playerControls.subtitlesOff'), ...trackLabels(own)];
  return [null, ...own].map((track, at) => ({
    key: track?.id ?? 'off',
    label: labels[at]!,
    isChosen: (track?.id ?? null) === selected,
    choose: () => page.parts.tracks.chooseSubtitle(track),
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
