import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';

/** When lists of the active playlist were last fetched. It is kept, so that whoever shows it has it at once. */
export class LastCatalogueRefresh extends ChangeNotifier {
  #time: Date | null | undefined;
  readonly #looks = new Latest();

  constructor(private readonly readTime: () => Promise<Date | null>) {
    super();
  }

  /** Null when there are none, undefined until somebody has looked. */
  get time() {
    return this.#time;
  }

  /** New lists are written behind the viewer's back: to be asked for again while it is shown. */
  async look() {
    const look = this.#looks.next();
    const time = await this.readTime();
    if (!look.isCurrent) return;
    this.#time = time;
    this.notifyListeners();
  }
}
