import { linkToBackendTitle } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { useHome } from '../home_services.ts';

/**
 * Opens the titles of the feed's rails. The rail's name and the position are
 * reported for the recommendations.
 */
export function useOpenFromRail() {
  const { titleLinks } = useHome();
  return (title: BackendTitle, name: string, position: number) =>
    void titleLinks.open('title', { ...linkToBackendTitle(title), rail: { name, position } });
}
