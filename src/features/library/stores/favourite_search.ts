import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { FavouriteItem, FavouriteKind } from '../services/favourite_item.ts';
import type { FavouritesService } from '../services/favourites_service.ts';
import type { TeamResult } from '../services/teams.ts';

export interface FavouriteSearchState {
  readonly status: 'idle' | 'searching' | 'done' | 'failed';
  readonly searchResults: readonly FavouriteItem[];
  readonly teamSearchResults: readonly TeamResult[];
}

const IDLE: FavouriteSearchState = { status: 'idle', searchResults: [], teamSearchResults: [] };

/** One screen's search for something to add to the favourites. Only the latest search counts. */
export class FavouriteSearch extends ChangeNotifier {
  #state = IDLE;
  readonly #searches = new Latest();

  constructor(private readonly service: Pick<FavouritesService, 'searchVod' | 'searchFavouriteTeams'>) {
    super();
  }

  get state() {
    return this.#state;
  }

  searchVodFavourites(query: string, kind: FavouriteKind) {
    return this.#search(async (signal) => ({
      searchResults: await this.service.searchVod(query.trim(), kind, signal),
    }));
  }

  searchTeams(query: string) {
    return this.#search(async (signal) => ({
      teamSearchResults: await this.service.searchFavouriteTeams(query.trim(), signal),
    }));
  }

  clearSearchResults() {
    this.#searches.cancel();
    this.#show(IDLE);
  }

  async #search(find: (signal: AbortSignal) => Promise<Partial<FavouriteSearchState>>) {
    const search = this.#searches.next();
    this.#show({ ...IDLE, status: 'searching' });
    const found = await find(search.signal).catch((error) =>
      search.isCurrent ? ignoreExpectedFailure(error) : undefined,
    );
    if (search.isCurrent) this.#show({ ...IDLE, ...found, status: found ? 'done' : 'failed' });
  }

  #show(state: FavouriteSearchState) {
    this.#state = state;
    this.notifyListeners();
  }
}
