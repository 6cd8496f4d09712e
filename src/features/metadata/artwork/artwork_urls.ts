export type TmdbImageSize = 'w185' | 'w300' | 'w342' | 'w500' | 'w780' | 'w1280' | 'original';

/** The embedded services, whose port can differ after a restart. */
const THIS_MACHINE = /^http:\/\/(127\.0\.0\.1|localhost):/;
const TMDB_FILE = /\/t\/p\/\w+(\/[^/?#]+)$/;

/** Builds the addresses of pictures on the configured servers. */
export class ArtworkUrls {
  constructor(private readonly origins: { tmdbImagesUrl: string; supabaseUrl: string }) {}

  /** Completes a TMDB file path. A complete address is returned as it is, unless it may name an old port. */
  tmdb(path: unknown, size: TmdbImageSize) {
    if (typeof path !== 'string' || path === '') return null;
    const file = THIS_MACHINE.test(path) ? this.tmdbPath(path) : path;
    return file.startsWith('http') ? file : `${this.origins.tmdbImagesUrl}/t/p/${size}${file}`;
  }

  /**
   * The TMDB file path of a picture, which is what to store. The address of any other
   * picture is returned as it is.
   */
  tmdbPath(address: string) {
    const isFromTmdb = this.isTmdbImageUrl(address) || THIS_MACHINE.test(address);
    return (isFromTmdb && TMDB_FILE.exec(address)?.[1]) || address;
  }

  isTmdbImageUrl(url: string | null | undefined) {
    const host = this.origins.tmdbImagesUrl.replace(/^https?:/, '');
    return host !== '' && !!url?.includes(`${host}/`);
  }

  /** A picture that the editors uploaded. */
  hosted(bucket: 'hero-images' | 'recommendations', path: string) {
    return `${this.origins.supabaseUrl}/storage/v1/object/public/${bucket}/${path}`;
  }
}
