import { useEffect, useReducer, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AskAgain } from '#core/ask_again.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { contentKey, type TmdbImages } from '#features/metadata';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { usePosters } from '../poster_services.ts';

interface Title {
  readonly tmdbId: number | null;
  readonly kind: TitleKind;
}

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
  const [attempt, tryAgain] = useReducer((count: number) => count + 1, 0);
  const [askAgain] = useState(() => new AskAgain({ ask: tryAgain }));
  useAskAgain(askAgain);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks for what has failed
  useEffect(() => {
    for (const title of wanted) {
      if (!title?.tmdbId) continue;
      const key = `${language} ${contentKey(title.kind, title.tmdbId)}`;
      const hasFailed = images.get(key) === null;
      if (requested.current.has(key) || (hasFailed && askAgain.isPausing)) continue;
      requested.current.add(key);
      const loading = explorerService.getTmdbImages(title.tmdbId, title.kind).then(
        (found) => {
          if (hasFailed) askAgain.reset();
          return found;
        },
        (error) => {
          requested.current.delete(key);
          askAgain.failed(error);
          return ignoreExpectedFailure(error);
        },
      );
      void loading.then((found) => setImages((known) => new Map(known).set(key, found ?? null)));
    }
  }, [explorerService, language, wanted, images, askAgain, attempt]);
  return ({ tmdbId, kind }: Title) => (tmdbId ? images.get(`${language} ${contentKey(kind, tmdbId)}`) : null);
}
