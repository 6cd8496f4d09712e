/*
 * Shows two rows of recommended titles: those picked for the viewer and those with favourite
 * actors. The rules module supplies the reasons and the mixed actor list, and `useTiles` joins
 * titles and lines into tiles. A tap passes the title on with the name of its row and its
 * position.
 */
import { useTranslation } from 'react-i18next';
import type { KnownTitle } from '#core/titles.ts';
import { useCatalogueMatcher } from '#features/catalogue';
import type { BackendTitle, FavouriteActorRail } from '#features/metadata';
import { UprightRail } from '#features/posters';
import { interleaveActorFilms, reasonLines } from './recommendation_rules.ts';
import { useOpenFromRail } from './use_open_from_rail.ts';

export function ForYouRail({ items }: { items: readonly BackendTitle[] }) {
  const { t } = useTranslation();
  const openFromRail = useOpenFromRail();
  const { headline, lines } = reasonLines(t, items);
  return (
    <UprightRail
      title={t('explorer.forYou')}
      subtitle={headline}
      stacksSubtitle
      items={useTiles(items, lines)}
      onTap={(item, index) => openFromRail(item, 'for_you', index)}
    />
  );
}

export function ActorsFilmsRow({
  actors,
  others,
}: {
  actors: readonly FavouriteActorRail[];
  /** What the viewer sees just above. */
  others: readonly KnownTitle[];
}) {
  const { t } = useTranslation();
  const openFromRail = useOpenFromRail();
  const items = interleaveActorFilms(actors, others);
  // Keeps one entry per title, even where no actor is named, because the lines are matched to the
  // titles by position.
  const lines = items.map(
    ({ actorName: actor }) => actor && t('discovery.explorer.withActorLine', { actor }),
  );
  return (
    <UprightRail
      title={t('discovery.explorer.withYourActors')}
      items={useTiles(items, lines)}
      onTap={(item, index) => openFromRail(item, 'actors', index)}
    />
  );
}

/** A tile without a line of its own shows its year. */
function useTiles(items: readonly BackendTitle[], lines: readonly (string | null | undefined)[]) {
  const matcher = useCatalogueMatcher();
  // An empty line falls back to the year as well, and without a year the tile has no subtitle.
  return items.map((item, index) => ({
    ...item,
    inPlaylist: matcher.availability(item) === 'listed',
    subtitle: lines[index] || item.year?.toString(),
  }));
}
