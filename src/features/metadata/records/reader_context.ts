import type { TFunction } from 'i18next';
import type { ArtworkUrls } from '../artwork/artwork_urls.ts';

/** What readers need besides the JSON. The application's services satisfy it, and so does `useMetadata()`. */
export interface ReaderContext {
  readonly artworkUrls: ArtworkUrls;
  readonly texts: { t: TFunction };
}

export const unknownTitle = ({ texts }: ReaderContext) => texts.t('contentMessages.unknownTitle');
export const unknownActor = ({ texts }: ReaderContext) => texts.t('contentMessages.unknownActor');
