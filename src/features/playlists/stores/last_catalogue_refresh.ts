import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';

/**
 * When the active playlist's lists were last fetched. The value is kept so that screens can show it at once.
 */
export class LastCatalogueRefresh extends ChangeNotifier {
  #time: Date | null | undefined;
  readonly #requests = new Latest();

  constructor(private readonly readTime: () => Promise<Date | null>) {
    super();
  }

  /** Null when no lists are stored, undefined before the first `refresh`. */
  get time() {
    return this.#time;
  }

  /** Lists are written in the background, so screens call this periodically while they show the time. */
  async refresh() {
    const request = this.#requests.next();
    const time = await this.readTime();
    if (!request.isCurrent) return;
    this.#time = time;
    this.notifyListeners();
  }
}
