export type TmdbImageSize = 'w185' | 'w300' | 'w342' | 'w500' | 'w780' | 'w1280' | 'original';

/** Builds the addresses of pictures on the configured servers. */
export class ArtworkUrls {
  constructor(private readonly origins: { tmdbImagesUrl: string; supabaseUrl: string }) {}

  /** Completes a TMDB file path. A complete address is returned as it is. */
  tmdb(path: unknown, size: TmdbImageSize) {
    if (typeof path !== 'string' || path === '') return null;
    return path.startsWith('http') ? path : `${this.origins.tmdbImagesUrl}/t/p/${size}${path}`;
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
