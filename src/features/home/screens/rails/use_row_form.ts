import { rowForm } from '#kit/images/choose_picture.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useHome } from '../../home_services.ts';
import { useUntilReopened } from '../use_opening.ts';

/** Whether the titles of the list stand in for those of film data. */
export const useIsStandIn = () => useNotifier(useHome().homeFeed, ({ feed }) => feed?.isStandIn ?? false);

/** Whether film data chose the titles of this home, which then need not be in the playlist. */
export function useIsOfFilmData() {
  const isStandIn = useIsStandIn();
  return useOffer('filmData') && !isStandIn;
}

/** Film data that come late change no row that somebody looks at. */
export const useRowForm = (titles: Parameters<typeof rowForm>[0]) =>
  useUntilReopened(rowForm(titles, useIsOfFilmData()), titles.length > 0);
