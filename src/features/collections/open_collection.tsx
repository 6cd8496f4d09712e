import type { TFunction } from 'i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CollectionLink } from '#features/catalogue';
import type { CuratedList, HomeFeed, MetadataServices } from '#features/metadata';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { ScreenContext } from '#kit/screen_context.ts';

const CollectionsScreen = lazyPage(
  async () => (await import('./screens/collections_screen.tsx')).CollectionsScreen,
);
const CollectionDetailScreen = lazyPage(
  async () => (await import('./screens/collection_detail_screen.tsx')).CollectionDetailScreen,
);

export const openAllCollections = ({ navigator }: ScreenContext, collections: readonly CuratedList[]) =>
  navigator.push(<CollectionsScreen collections={collections} />, fadeInRoute);

export const openCollection = ({ navigator }: ScreenContext, collection: CuratedList) =>
  navigator.push(<CollectionDetailScreen collection={collection} />, { ...fadeInRoute, enterMs: 300 });

/** Looks the collection up in the stored feed, and else in a fresh one. */
export async function openCollectionLink(
  services: ScreenContext & Pick<MetadataServices, 'explorerService'> & { texts: { t: TFunction } },
  link: CollectionLink,
) {
  const { explorerService, texts } = services;
  const find = async (feed: Promise<HomeFeed | null>) =>
    (await feed.catch(ignoreExpectedFailure))?.lists.find(({ id }) => id === link.id);
  const collection =
    (await find(explorerService.readExplorerCache())) ?? (await find(explorerService.fetchExplorerAll()));
  if (collection) await openCollection(services, collection);
  else showErrorToast(services, texts.t('allCollections.unavailable'));
}
