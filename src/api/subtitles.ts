import type { Int, Maybe } from './contract.ts';

export interface SubtitleFile {
  language: string;
  fileId: Int;
  fileName: string;
  release?: Maybe<string>;
  downloadCount: Int;
  hearingImpaired: boolean;
  hd: boolean;
  fromTrusted: boolean;
  aiTranslated: boolean;
  fps?: Maybe<number>;
}
export interface SubtitleAccount {
  configured: boolean;
  username?: Maybe<string>;
}

/** Subtitles of an online service, with which the viewer may have an account. */
export interface SubtitleCalls {
  'GET /subtitles/account': { data: SubtitleAccount };
  /** Signed. 422: the service refuses the login. */
  'POST /subtitles/account': { body: { username: string; password: string }; data: SubtitleAccount };
  'DELETE /subtitles/account': object;
  /** By TMDB id, or by the words of `query`. `languages` are separated by commas. */
  'GET /subtitles/search': {
    query: { tmdbId?: Int; season?: Int; episode?: Int; query?: string; languages?: string; fps?: string };
    data: { results: SubtitleFile[] };
  };
  /**
   * `link` is fetched without any of the usual headers. 409: there is no account, 422: its login is refused,
   * 429 with SUBTITLES_QUOTA_EXCEEDED and `resetTimeUtc`: no more today.
   */
  'POST /subtitles/download': { body: { fileId: Int }; data: { link: string } };
}
