import type { TFunction } from 'i18next';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { formatClock } from '#core/days.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { Failure } from '#platform/contract.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import {
  SubtitleAccountRequiredError,
  SubtitleCredentialsRejectedError,
  SubtitleQuotaExceededError,
} from './online_subtitles_service.ts';
import type { SubtitleSearchResult } from './subtitle_results.ts';

export const ALL_LANGUAGES = 'all';
export const onlineSubtitleLanguages = [
  ...['fr', 'en', 'es', 'de', 'it', 'pt-pt', 'pt-br', 'ar', 'nl', 'tr', 'pl'],
  ALL_LANGUAGES,
];

export function defaultSubtitleLanguage(locale: string) {
  const code = locale.toLowerCase();
  const [language = ''] = code.split('-');
  const candidates = [code, language === 'pt' ? 'pt-pt' : language];
  return candidates.find((candidate) => onlineSubtitleLanguages.includes(candidate)) ?? 'fr';
}

export function subtitleQuotaMessage(t: TFunction, resetTimeUtc: string | null) {
  const reset = Date.parse(resetTimeUtc ?? '') || new Date().setUTCHours(24, 0, 0, 0);
  return t('playerControls.onlineSubtitles.quotaExceeded', { time: formatClock(new Date(reset)) });
}

export const needsAccount = (failure: Failure) =>
  failure instanceof SubtitleAccountRequiredError || failure instanceof SubtitleCredentialsRejectedError;

export const downloadFailureMessage = (t: TFunction, failure: Failure) =>
  failure instanceof SubtitleQuotaExceededError
    ? subtitleQuotaMessage(t, failure.resetTimeUtc)
    : t('playerControls.onlineSubtitles.downloadFailed');

export interface SubtitleSearchView {
  readonly language: string;
  readonly isLoading: boolean;
  readonly results: readonly SubtitleSearchResult[];
  /** The results were found by name, so they may belong to another title. */
  readonly isByName: boolean;
  readonly error: string | null;
  readonly downloadingFileId: number | null;
  /** A download that waits for the viewer to link an account. */
  readonly pending: { readonly result: SubtitleSearchResult; readonly wasRejected: boolean } | null;
}

/** The state of the online search, shared by the phone's sheet and the television's panel. */
export class SubtitleSearch extends ChangeNotifier {
  #view: SubtitleSearchView;
  #typedQuery = '';
  /** The film or episode that the results were found for. */
  #scopeKey = '';
  readonly #searches = new Latest();

  constructor(private readonly page: PlayerScreenState) {
    super();
    this.#view = {
      language: defaultSubtitleLanguage(page.services.texts.language),
      isLoading: true,
      results: [],
      isByName: false,
      error: null,
      downloadingFileId: null,
      pending: null,
    };
  }

  get view() {
    return this.#view;
  }

  /**
   * Searches for what is playing, now and whenever another episode starts. Returns a function that stops it.
   */
  follow() {
    void this.search();
    return this.page.subscribe(() => {
      if (this.#scopeKey !== this.page.parts.externalSubtitles.scopeKey) void this.search();
    });
  }

  /** Without a query, searches for what is playing. */
  async search(typedQuery = '') {
    const { onlineSubtitles, texts } = this.page.services;
    const { externalSubtitles } = this.page.parts;
    const request = this.#searches.next();
    const { language } = this.#view;
    this.#typedQuery = typedQuery.trim();
    // The last episode's files fit no other one, also when this search fails.
    if (this.#scopeKey !== externalSubtitles.scopeKey) this.#show({ results: [] });
    this.#scopeKey = externalSubtitles.scopeKey;
    const content = {
      ...externalSubtitles.content,
      ...(this.#typedQuery && { tmdbId: undefined, title: this.#typedQuery }),
    };
    this.#show({ isLoading: true, error: null, isByName: false, pending: null });
    try {
      const { results, isByName } = await onlineSubtitles.searchForContent(content, {
        languages: language === ALL_LANGUAGES ? [] : [language],
        fps: await externalSubtitles.videoFps(),
      });
      if (request.isCurrent)
        this.#show({ isLoading: false, results, isByName: isByName && !!results.length });
    } catch (error) {
      ignoreExpectedFailure(error);
      if (request.isCurrent)
        this.#show({ isLoading: false, error: texts.t('playerControls.onlineSubtitles.searchFailed') });
    }
  }

  chooseLanguage(language: string) {
    if (language === this.#view.language) return;
    this.#show({ language });
    void this.search(this.#typedQuery);
  }

  /** Resolves with true once the file is playing. Only one download runs at a time. */
  async download(result: SubtitleSearchResult) {
    if (this.#view.downloadingFileId !== null) return false;
    this.#show({ downloadingFileId: result.fileId, error: null, pending: null });
    const picked = await this.page.parts.externalSubtitles.pick(result, this.#scopeKey).catch(toFailure);
    this.#show({ downloadingFileId: null });
    if (typeof picked === 'boolean') return picked;
    const failure = picked;
    if (needsAccount(failure))
      this.#show({ pending: { result, wasRejected: failure instanceof SubtitleCredentialsRejectedError } });
    else this.#show({ error: downloadFailureMessage(this.page.services.texts.t, failure) });
    return false;
  }

  dropPending() {
    this.#show({ pending: null });
  }

  #show(change: Partial<SubtitleSearchView>) {
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }
}
