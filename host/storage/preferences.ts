import type { PageFunctions, PreferenceCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { withFileFailures } from '../files/file_failures.ts';
import type { Folders } from '../folders.ts';
import { PreferenceStore } from './preference_store.ts';

/** Small unencrypted settings, which all pages share. */
export async function createPreferences(folders: Folders): Promise<Ability<PreferenceCalls>> {
  const store = await PreferenceStore.open(folders.own);
  const pages = new Set<PageFunctions>();
  return {
    connect({ page, gone }) {
      pages.add(page);
      gone.addEventListener('abort', () => pages.delete(page), { once: true });
      return withFileFailures<PreferenceCalls>({
        preferencesRead: async () => [...store.values],
        preferencesWrite(changes) {
          const written = store.change(changes);
          for (const other of pages) other.preferencesChanged(changes, other === page);
          return written;
        },
      });
    },
    close: () => store.close(),
  };
}
