import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { FilmStore, SeriesStore } from '#features/catalogue';
import type { Preferences } from '#platform/platform.ts';
import { versionKeys, versionPrefix } from './version_choices.ts';

interface Chosen {
  readonly key: string;
  readonly id: number;
}

/** Providers give the numbers of films and series away. A chosen version stays chosen under the one that it has then. */
export function followChoices(titles: FilmStore | SeriesStore, preferences: Preferences) {
  const prefix = versionPrefix(titles.kind);
  let chosen: readonly Chosen[] = [];
  /** Choices name no playlist, and in another one the number is another title's. */
  const isOfThisList = ({ id }: Chosen) => {
    const title = titles.byId(id);
    const names = title ? versionKeys(titles, title) : [];
    return chosen.some((each) => each.id === id && names.some((name) => each.key.startsWith(`${name}_`)));
  };
  titles.followNumbers({
    kept() {
      chosen = preferences.keys().flatMap((key) => {
        const id = key.startsWith(prefix) ? preferences.getInteger(key) : undefined;
        return id ? [{ key, id }] : [];
      });
      const ids = new Set(chosen.filter(isOfThisList).map(({ id }) => id));
      return [...ids].flatMap((id) => titles.keptNumber(id) ?? []);
    },
    onMoved(moved) {
      for (const { key, id } of chosen) {
        const now = moved.get(id);
        if (now) void preferences.set(key, now).catch(ignoreExpectedFailure);
      }
    },
  });
}
