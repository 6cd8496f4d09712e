import type { Film } from '#provider/catalogue/records.ts';

/** As rich as the films of a large provider. */
export const createFilms = (count: number) =>
  Array.from({ length: count }, (_, i): Film => {
    const rawName = `FR - Journey to the island ${i} (2019) FHD`;
    return {
      kind: 'movie',
      id: i,
      name: `Journey to the island ${i}`,
      displayName: null,
      posterUrl: `https://pictures.example/w600_and_h900/${(i * 7919).toString(36).padStart(27, 'q')}.jpg`,
      backdropUrl: null,
      categoryId: String(i % 200),
      categoryIds: [],
      rating: i % 7 ? (i % 100) / 10 : null,
      addedAt: String(1_600_000_000 + i * 60),
      isAdult: false,
      containerExtension: 'mkv',
      tmdbId: 100_000 + i,
      rawName,
      rawNames: [rawName],
      versions: [
        {
          id: i,
          quality: 'FHD',
          label: '',
          rank: 0,
          isBackup: false,
          containerExtension: 'mkv',
          qualityKnown: true,
        },
      ],
    };
  });
