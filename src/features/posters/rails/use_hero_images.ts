import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { contentKey, type TmdbImages } from '#features/metadata';
import { usePosters } from '../poster_services.ts';

interface Title {
  readonly tmdbId: number | null;
  readonly kind: TitleKind;
}

const RETRY_MS = 30_000;

/**
 * Requests TMDB's images of the `wanted` titles, again after a failure, and returns a look-up that gives
 * undefined while they load, and null when they could not be loaded. They are keyed by language, kind and id,
 * so a late response cannot land on another title, and logos follow the language.
 */
export function useHeroImages(wanted: readonly (Title | undefined)[]) {
  const { explorerService } = usePosters();
  const { language } = useTranslation().i18n;
  const requested = useRef(new Set<string>());
  const [images, setImages] = useState<ReadonlyMap<string, TmdbImages | null>>(new Map());
  const [failed, setFailed] = useState<readonly string[]>([]);
  useEffect(() => {
    for (const title of wanted) {
      if (!title?.tmdbId) continue;
      const key = `${language} ${contentKey(title.kind, title.tmdbId)}`;
      if (requested.current.has(key) || failed.includes(key)) continue;
      requested.current.add(key);
      void explorerService
        .getTmdbImages(title.tmdbId, title.kind)
        .catch((error) => {
          requested.current.delete(key);
          setFailed((keys) => [...keys, key]);
          return ignoreExpectedFailure(error);
        })
        .then((found) => setImages((known) => new Map(known).set(key, found ?? null)));
    }
  }, [explorerService, language, wanted, failed]);
  useEffect(() => {
    if (failed.length === 0) return;
    const timer = setTimeout(() => setFailed([]), RETRY_MS);
    return () => clearTimeout(timer);
  }, [failed]);
  return ({ tmdbId, kind }: Title) => (tmdbId ? images.get(`${language} ${contentKey(kind, tmdbId)}`) : null);
}
