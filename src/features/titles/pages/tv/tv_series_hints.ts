/*
 * Maps the focused region of the series page to the key hints for it, working only from its
 * arguments and holding no state.
 */
import type { TFunction } from 'i18next';
import { isCompleted, type WatchProgressItem } from '#features/library';
import type { TvKeyHint } from '#kit/focus/tv_key_hints.tsx';
import { isPartlyWatched } from './tv_title_rules.ts';

/** The part of the series page that has the focus. */
export type SeriesPageRegion = 'left' | 'chips' | 'episodes' | 'below';

export function seriesKeyHints(
  t: TFunction,
  region: SeriesPageRegion,
  focused: { episodeNum: number | undefined; entry: WatchProgressItem | null | undefined },
  isRightToLeft: boolean,
): TvKeyHint[] {
  const hint = (keyLabel: string, actionText: string) => ({ keyLabel, actionText });
  const close = hint(t('tvV2.key.back'), t('tvV2.detail.hintBack'));
  // The order swaps with the reading direction, so `forward` is ▶ from left to right and ◀ from
  // right to left.
  const [forward, backward] = isRightToLeft ? ['◀', '▶'] : ['▶', '◀'];
  // Each member of the region type has a case that returns. A new region needs one too, or the
  // function would end without a result.
  switch (region) {
    case 'left':
      return [
        hint('OK', t('common.watch')),
        hint(forward, t('tvV2.detail.hintEpisodes')),
        hint('▼', t('tvV2.detail.hintMore')),
      ];
    case 'chips':
      return [hint('OK', t('tvV2.detail.hintPickSeason')), hint('▼', t('tvV2.detail.hintEpisodes')), close];
    case 'episodes': {
      // The default covers an undefined number, so the sentence is filled with empty text.
      const { episodeNum: n = '', entry } = focused;
      // A null or undefined entry counts as unseen, so the long press then offers to mark the
      // episode as seen.
      const isSeen = !!entry && isCompleted(entry);
      return [
        hint(
          'OK',
          t(`tvV2.detail.${isPartlyWatched(entry) ? 'hintResumeEpisode' : 'hintPlayEpisode'}`, { n }),
        ),
        hint(backward, t('tvV2.detail.hintSeasonsAndButtons')),
        hint(
          t('tvV2.detail.keyOkLong'),
          t(isSeen ? 'tvV2.detail.hintMarkUnseen' : 'tvV2.detail.hintMarkSeen'),
        ),
      ];
    }
    case 'below':
      return [hint('OK', t('tvV2.hint.open')), close];
  }
}
