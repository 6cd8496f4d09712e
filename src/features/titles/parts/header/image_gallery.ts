export type ImageCandidates = readonly (string | null | undefined)[];
export type IsTmdbImage = (url: string) => boolean;

/** The pictures of a header. It has at least one backdrop or a poster. */
export interface TmdbImageGallery {
  readonly backdropUrls: readonly string[];
  readonly posterUrl: string | null;
}

const BACKDROP_WIDTH = 1280;
const POSTER_WIDTH = 500;

export const usableUrls = (candidates: ImageCandidates) => candidates.flatMap((url) => url?.trim() || []);

/** Asks TMDB for a smaller file. It never asks for a larger one. */
const resizeTmdbImageUrl = (url: string, width: number) =>
  url.replace(/\/t\/p\/(?:original|w(\d+))\//, (segment, size?: string) =>
    size !== undefined && Number(size) <= width ? segment : `/t/p/w${width}/`,
  );

/** TMDB's pictures come first, because providers often serve small or dead ones. */
function bestFirst(candidates: ImageCandidates, width: number, isTmdb: IsTmdbImage) {
  const urls = usableUrls(candidates);
  const resized = urls.filter(isTmdb).map((url) => resizeTmdbImageUrl(url, width));
  return [...new Set([...resized, ...urls.filter((url) => !isTmdb(url))])];
}

export function buildImageGallery(
  backdrops: ImageCandidates,
  posters: ImageCandidates,
  isTmdb: IsTmdbImage,
): TmdbImageGallery | null {
  const backdropUrls = bestFirst(backdrops, BACKDROP_WIDTH, isTmdb);
  const [posterUrl = null] = bestFirst(posters, POSTER_WIDTH, isTmdb);
  return backdropUrls.length > 0 || posterUrl ? { backdropUrls, posterUrl } : null;
}

/** The poster changes together with the title's name, which another language's may replace. */
export function withPoster(gallery: TmdbImageGallery, posters: ImageCandidates, isTmdb: IsTmdbImage) {
  const [posterUrl = gallery.posterUrl] = bestFirst(posters, POSTER_WIDTH, isTmdb);
  return posterUrl === gallery.posterUrl ? gallery : { ...gallery, posterUrl };
}

/** Adds a late backdrop at the end, so that the picture on screen stays. */
export function withArtworkBackdrop(gallery: TmdbImageGallery, url: string): TmdbImageGallery {
  const resized = resizeTmdbImageUrl(url, BACKDROP_WIDTH);
  if (gallery.backdropUrls.includes(resized)) return gallery;
  return { ...gallery, backdropUrls: [...gallery.backdropUrls, resized] };
}
