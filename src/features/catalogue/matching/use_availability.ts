import { useEffect, useState } from 'react';
import { contentKey, titleKindOf } from '#features/metadata';
import { useCatalogueMatcher } from '../catalogue_services.ts';
import type { Availability, AvailabilityQuery } from './catalogue_matcher.ts';

/**
 * Whether the active playlist has a title. With `triesAllNames` it counts as missing only after its names in other
 * languages have been looked for, too. That costs requests, so it is for the few titles that a screen shows large.
 */
export function useAvailability(title: AvailabilityQuery, { triesAllNames = false } = {}): Availability {
  const matcher = useCatalogueMatcher();
  const kind = titleKindOf(title.kind);
  const { tmdbId } = title;
  const availability = matcher.availability(title);
  const wanted = triesAllNames && availability === 'missing' && tmdbId ? tmdbId : null;
  const [soughtKey, setSoughtKey] = useState('');
  const revision = matcher.titleKeyRevision;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list is searched again
  useEffect(() => {
    if (!wanted) return;
    let isCurrent = true;
    void matcher
      .learnNamesLater(kind, wanted)
      .then(() => isCurrent && setSoughtKey(contentKey(kind, wanted)));
    return () => {
      isCurrent = false;
    };
  }, [matcher, kind, wanted, revision]);
  return wanted && soughtKey !== contentKey(kind, wanted) ? 'loading' : availability;
}
