import { useTranslation } from 'react-i18next';
import { useCatalogueMatcher } from '#features/catalogue';
import type { FavouriteActorRail, Recommendation } from '#features/metadata';
import { HomePosterRail } from './rails/home_poster_rail.tsx';
import { interleaveActorFilms, reasonLines } from './recommendation_rules.ts';
import { useOpenFromRail } from './use_open_from_rail.ts';

export function ForYouRail({ items }: { items: readonly Recommendation[] }) {
  const { t } = useTranslation();
  const { openRecommendation } = useOpenFromRail();
  const { headline, lines } = reasonLines(t, items);
  return (
    <HomePosterRail
      title={t('explorer.forYou')}
      subtitle={headline}
      stackSubtitle
      items={useTiles(items, lines)}
      onTap={(index) => openRecommendation(items[index]!, index, 'for_you')}
    />
  );
}

export function ActorsFilmsRow({ actors }: { actors: readonly FavouriteActorRail[] }) {
  const { t } = useTranslation();
  const { openRecommendation } = useOpenFromRail();
  const items = interleaveActorFilms(actors);
  const lines = items.map(
    ({ actorName: actor }) => actor && t('discovery.explorer.withActorLine', { actor }),
  );
  return (
    <HomePosterRail
      title={t('discovery.explorer.withYourActors')}
      items={useTiles(items, lines)}
      onTap={(index) => openRecommendation(items[index]!, index, 'actors')}
    />
  );
}

/** A tile without a line of its own shows its year. */
function useTiles(items: readonly Recommendation[], lines: readonly (string | null)[]) {
  const matcher = useCatalogueMatcher();
  return items.map((item, index) => ({
    ...item,
    posterUrl: item.imageUrl,
    inPlaylist: matcher.isInActivePlaylist({ ...item }),
    subtitle: lines[index] || item.year?.toString(),
  }));
}
