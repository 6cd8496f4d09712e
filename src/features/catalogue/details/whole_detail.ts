import { AskAgain } from '#core/ask_again.ts';
import type { SeriesDetail } from '#provider/catalogue/series_detail.ts';

/** On a slow network answers can come too late. They are asked for again after this time. */
const RETRY_MS = 5000;

/** Marks a detail for which the backend or TMDB has not answered in time. Whoever asks again later gets the answer. */
export interface PartialDetail {
  readonly isPartial?: boolean;
}

/** False while film data owes something: its answer, or a description for which the backend may still be asking. */
export const isWholeDetail = ({
  isPartial,
  tmdbId,
  plot,
}: PartialDetail & Pick<SeriesDetail, 'tmdbId' | 'plot'>) => !isPartial && (!tmdbId || Boolean(plot));

/**
 * For whoever shows a title while its detail is not whole: reads it again, less and less often, because each time costs a
 * request to the provider, too.
 */
export const askForWholeDetail = (ask: () => unknown) =>
  new AskAgain({ ask, firstMs: RETRY_MS, longestMs: Number.POSITIVE_INFINITY });
