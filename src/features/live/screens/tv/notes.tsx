import { useTranslation } from 'react-i18next';
import { useHaveFavouritesFailed } from '#features/catalogue';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';
import styles from './notes.module.css';

export const TvLiveEmptyNote = ({ title, body }: { title: string; body?: string }) => (
  <div className={styles.note}>
    <b>{title}</b>
    {body && <p>{body}</p>}
  </div>
);

/** Says why the selected category shows no channels. */
export function TvEmptyCategoryNote() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const isFavourites = useNotifier(liveTv, (live) => live.selectedCategoryId === 'favorites');
  const areUnknown = useNotifier(liveTv, (live) => live.favouriteKnowledge === 'loading');
  const hasFailed = useHaveFavouritesFailed(liveTv);
  // The channels watched last are found together with the favourites.
  if (areUnknown) return null;
  if (!isFavourites) return <TvLiveEmptyNote title={t('playerControls.noChannelInCategory')} />;
  if (hasFailed) return <TvLiveEmptyNote title={t('common.loadFailedTitle')} />;
  return <TvLiveEmptyNote title={t('playerControls.noFavoriteChannel')} body={t('tvV2.live.favEmptyBody')} />;
}

/** Placeholder rows shown while loading. */
export const TvLiveSkeletonList = ({
  count,
  height,
  gap,
}: {
  count: number;
  height: number;
  gap: number;
}) => (
  <div className={styles.skeleton} style={{ gap: tvScaled(gap) }}>
    {[...Array(count).keys()].map((at) => (
      <i key={at} style={{ height: tvScaled(height) }} />
    ))}
  </div>
);
