/** As rich as the films of a large provider. */
export interface Film {
  streamId: number;
  name: string;
  logo: string;
  categoryIds: string[];
  rating: number | null;
  tmdbId: number;
  rawNames: string[];
  resolutions: { streamId: number; quality: string; label: string; rank: number; isBackup: boolean }[];
}
export function createFilms(count: number): Film[] {
  return Array.from({ length: count }, (_, i) => ({
    streamId: i,
    name: `Journey to the island ${i}`,
    logo: `https://pictures.example/w600_and_h900/${(i * 7919).toString(36).padStart(27, 'q')}.jpg`,
    categoryIds: [String(i % 200)],
    rating: i % 7 ? (i % 100) / 10 : null,
    tmdbId: 100_000 + i,
    rawNames: [`FR - Journey to the island ${i} (2019) FHD`],
    resolutions: [{ streamId: i, quality: 'FHD', label: 'FHD', rank: 3, isBackup: false }],
  }));
}
