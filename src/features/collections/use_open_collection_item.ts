import { linkToBackendTitle } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useCollections } from './collection_services.ts';

export function useOpenCollectionItem() {
  const { titleLinks } = useCollections();
  return (item: BackendTitle) => {
    lightHaptic();
    void titleLinks.open('title', linkToBackendTitle(item));
  };
}
