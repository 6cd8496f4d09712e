import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import {
  type CountryItem,
  DEFAULT_TV_COUNTRY,
  type TvCountryService,
} from '../services/tv_country_service.ts';

/** The viewer's country. The backend uses it to name the channels that show a match or programme. */
export class CountriesStore extends ChangeNotifier {
  #countryCode = DEFAULT_TV_COUNTRY;
  /** True once the country has been loaded or chosen; until then the code is only the default. */
  #isKnown = false;
  #countries: readonly CountryItem[] = [];
  #listLoad: { language: string; done: Promise<void> } | null = null;
  readonly #reads = new Latest();
  readonly #choices = new Latest();

  constructor(
    private readonly service: TvCountryService,
    private readonly language: () => string,
  ) {
    super();
  }

  get countryCode() {
    return this.#countryCode;
  }
  /** Empty until `ensureCountriesLoaded`. */
  get countries() {
    return this.#countries;
  }
  /** Falls back to the code while the list has no name for it. */
  get selectedCountryName() {
    return this.#countries.find(({ code }) => code === this.#countryCode)?.name ?? this.#countryCode;
  }

  /** Matches name or code, ignoring case and accents. */
  filterCountries(query: string) {
    const wanted = comparableWords(query);
    return this.#countries.filter(({ name, code }) =>
      [name, code].some((text) => hasWords(comparableWords(text), wanted)),
    );
  }

  async loadTvCountry() {
    const read = this.#reads.next();
    const code = await this.service.fetchTvCountry(read.signal);
    if (read.isCurrent) this.#showCountry(code);
  }

  /** Loads the selected country and the list of countries in the current language. Never throws. */
  async ensureCountriesLoaded() {
    await Promise.all([this.#loadList(), this.#isKnown || this.loadTvCountry()]);
  }

  /**
   * Applies the choice at once. If the device cannot store it, restores the previous
   * country and returns false.
   */
  async setTvCountry(code: string) {
    if (this.#isKnown && code === this.#countryCode) return true;
    const before = this.#countryCode;
    const choice = this.#choices.next();
    this.#reads.cancel();
    this.#showCountry(code);
    try {
      await this.service.saveTvCountry(code, choice.signal);
      return true;
    } catch (error) {
      ignoreExpectedFailure(error);
      if (choice.isCurrent) this.#showCountry(before);
      return false;
    }
  }

  /** Called at sign-out. Cancels running requests, but keeps the list, which is the same for every user. */
  reset() {
    this.#reads.cancel();
    this.#choices.cancel();
    this.service.forgetUnsentCountry();
    this.#countryCode = DEFAULT_TV_COUNTRY;
    this.#isKnown = false;
    this.notifyListeners();
  }

  #loadList() {
    const language = this.language();
    if (this.#listLoad?.language === language) return this.#listLoad.done;
    const done = this.service.fetchCountries(language).then((countries) => {
      if (this.#listLoad?.done !== done) return;
      this.#listLoad = null;
      this.#countries = countries;
      this.notifyListeners();
    });
    this.#listLoad = { language, done };
    return done;
  }

  #showCountry(code: string) {
    this.#countryCode = code;
    this.#isKnown = true;
    this.notifyListeners();
  }
}
