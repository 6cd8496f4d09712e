import { type ReactNode, useEffect, useState } from 'react';
import { reportBug } from '#core/services/failure.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useBrowse, useTitleStore } from '../../browse_services.ts';
import { type HubRow, isAwaitedRow } from '../../hub_data/hub.ts';
import type { CataloguePageProps } from './page_state.ts';

export interface HubScreenProps extends CataloguePageProps {
  /** Whether the hub's tab is the visible one. */
  isActive: boolean;
  /** Shown while the hub is being built. */
  loading: ReactNode;
  /** Shown when the playlist gives the hub nothing to show. */
  fallback: ReactNode;
}

/** The hub of the present titles. An empty one only counts as `empty` once it was built from these titles. */
export function useHub(isSeries: boolean, isActive: boolean) {
  const { hubs } = useBrowse();
  const store = useTitleStore(isSeries);
  const generation = useNotifier(store, (p) => p.loadGeneration);
  const [builtFor, setBuiltFor] = useState<number | null>(null);
  useEffect(() => {
    if (!isActive) return;
    void hubs
      .ensureKindIndexed(isSeries)
      .catch(reportBug)
      .then(() => setBuiltFor(generation));
  }, [hubs, isSeries, isActive, generation]);

  const hub = useNotifier(hubs, (m) => m.hubOf(isSeries));
  const isIndexed = useNotifier(hubs, (m) => m.isIndexed(isSeries));
  if (hub.hero.length > 0 || !hub.rows.every(isAwaitedRow)) return hub;
  return !hubs.hasHubs || (isIndexed && builtFor === generation) ? 'empty' : 'loading';
}

/** A row keeps its scroll position and its focus when another one appears above it. */
export const hubRowKey = (row: HubRow<unknown>) =>
  'entries' in row ? `${row.id} ${row.platform} ${row.genreId} ${row.category?.ids}` : row.id;
