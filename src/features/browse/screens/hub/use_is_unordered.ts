import { useOffer } from '#kit/use_offer.ts';
import type { HubRow } from '../../hub_data/hub.ts';

/** Whether the order of a row's titles means nothing. Film data have a picture of nearly every title. */
export const useIsUnordered = ({ id }: Pick<HubRow<unknown>, 'id'>) =>
  !useOffer('filmData') && (id === 'listUhd' || id === 'listCategory');
