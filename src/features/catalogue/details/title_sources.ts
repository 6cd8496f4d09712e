import type { SeriesItem } from '#sources/catalogue/records.ts';
import type { MatchCandidate } from '#text/best_title_match.ts';

/** One version of a series. The provider lists each version as a series of its own. */
export interface SeriesSourceEntry extends MatchCandidate {
  seriesId: number;
}

/** Lists every version of each series. Series without stored version names are left out. */
export const seriesSourceEntries = (series: readonly SeriesItem[]): SeriesSourceEntry[] =>
  series.flatMap(({ seriesId, name, rawName, rawNames, tmdbId, resolutions }) =>
    rawNames.length !== resolutions.length
      ? []
      : resolutions.map((version, at) =>
          // A backup is watched through the series' main entry.
          version.isBackup
            ? { seriesId, rawName: rawName ?? name, tmdbId, title: name }
            : { seriesId: version.seriesId, rawName: rawNames[at]!, tmdbId, title: name },
        ),
  );
