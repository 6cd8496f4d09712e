import type { AgendaSection } from '../agenda_sections.ts';

/** Keeps the rows of the television's agenda in place, so that a refresh moves nothing under the focus. */
export class FrozenOrder {
  #shown: readonly AgendaSection[] = [];
  #isFrozen = false;

  /**
   * Returns the sections as they are until they are complete. From then on it only updates the rows that it has: new
   * ones are left out, and one that has gone keeps its last content.
   */
  freezeAgendaOrder(sections: readonly AgendaSection[], isComplete: boolean) {
    const fresh = new Map(sections.flatMap(({ items }) => items).map((item) => [item.key, item]));
    this.#shown = this.#isFrozen
      ? this.#shown.map(({ key, items }) => ({
          key,
          items: items.map((item) => fresh.get(item.key) ?? item),
        }))
      : sections;
    this.#isFrozen ||= isComplete && sections.length > 0;
    return this.#shown;
  }
}
