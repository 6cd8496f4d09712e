import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { toFailure } from '#core/services/failure.ts';
import {
  type CountryItem,
  DEFAULT_TV_COUNTRY,
  type TvCountryService,
} from '../services/tv_country_service.ts';

/** The country by whose channels the backend tells where a match or a programme can be watched. */
export class CountriesProvider extends ChangeNotifier {
  #countryCode = DEFAULT_TV_COUNTRY;
  /** Read or chosen; until then the code is only the default. */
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
  /** The code, while the list has no name for it. */
  get selectedCountryName() {
    return this.#countries.find(({ code }) => code === this.#countryCode)?.name ?? this.#countryCode;
  }

  /** By name or code, whatever the case and the accents. */
  filterCountries(query: string) {
    const wanted = plain(query.trim());
    return this.#countries.filter(({ name, code }) =>
      [name, code].some((text) => plain(text).includes(wanted)),
    );
  }

  async loadTvCountry() {
    const read = this.#reads.next();
    const code = await this.service.fetchTvCountry(read.signal);
    if (read.isCurrent) this.#showCountry(code);
  }

  /** For screens that name countries: the list in the language of the moment, and which one is chosen. Never fails. */
  async ensureCountriesLoaded() {
    await Promise.all([this.#loadList(), this.#isKnown || this.loadTvCountry()]);
  }

  /** Shown at once. False when the device could not store it, and the country before is back. */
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
      toFailure(error);
      if (choice.isCurrent) this.#showCountry(before);
      return false;
    }
  }

  /** At sign-out; what is still under way belongs to the user who left. The list is the same for everybody. */
  resetCountries() {
    this.#reads.cancel();
    this.#choices.cancel();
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

const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
