import type { TFunction } from 'i18next';
import { isCompleted, type WatchProgressItem } from '#features/library';
import type { TvKeyHint } from '#kit/focus/tv_key_hints.tsx';

export const isPartlyWatched = (entry: WatchProgressItem | null | undefined) =>
  !!entry && entry.positionMs > 0 && entry.durationMs > 0 && !isCompleted(entry);

/**
 * What the remote's keys do on an episode. `backward` is the arrow that leads to the buttons, `forward` the one that opens
 * the text, if there is any.
 */
export function episodeKeyHints(
  t: TFunction,
  n: number | string = '',
  entry: WatchProgressItem | null | undefined,
  { forward, backward }: { forward: string | null; backward: string },
): TvKeyHint[] {
  const isSeen = !!entry && isCompleted(entry);
  return [
    {
      keyLabel: 'OK',
      actionText: t(`tvV2.detail.${isPartlyWatched(entry) ? 'hintResumeEpisode' : 'hintPlayEpisode'}`, { n }),
    },
    ...(forward ? [{ keyLabel: forward, actionText: t('mediaDetail.synopsis') }] : []),
    { keyLabel: backward, actionText: t('tvV2.detail.hintSeasonsAndButtons') },
    {
      keyLabel: t('tvV2.detail.keyOkLong'),
      actionText: t(isSeen ? 'tvV2.detail.hintMarkUnseen' : 'tvV2.detail.hintMarkSeen'),
    },
  ];
}
