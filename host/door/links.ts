import type { LinkCalls, PageFunctions } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';

/** Queues deep links until a page takes them. */
export class Links implements Ability<LinkCalls> {
  #waiting: string[] = [];
  readonly #pages = new Set<PageFunctions>();

  arrive(link: string) {
    this.#waiting.push(link);
    for (const page of this.#pages) page.linkArrived();
  }

  connect({ page, gone }: Parameters<Ability<LinkCalls>['connect']>[0]) {
    this.#pages.add(page);
    gone.addEventListener('abort', () => this.#pages.delete(page), { once: true });
    return {
      takeLinks: async () => {
        const links = this.#waiting;
        this.#waiting = [];
        return links;
      },
    };
  }
}
