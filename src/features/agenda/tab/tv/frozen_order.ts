import type { AgendaSection } from '../agenda_sections.ts';

/** Keeps the rows of the television's agenda in place, so that a refresh moves nothing under the focus. */
export class FrozenOrder {
  #frozen: readonly { key: AgendaSection['key']; rowKeys: readonly string[] }[] = [];

  /**
   * Returns the sections as they are until they are complete. From then on their rows keep their places: new
   * ones are left out until none of the old ones is left, and one that has gone leaves.
   */
  freezeAgendaOrder(sections: readonly AgendaSection[], isComplete: boolean): readonly AgendaSection[] {
    const fresh = new Map(sections.flatMap(({ items }) => items).map((item) => [item.key, item]));
    const kept = this.#frozen
      .map(({ key, rowKeys }) => ({ key, items: rowKeys.flatMap((rowKey) => fresh.get(rowKey) ?? []) }))
      .filter(({ items }) => items.length > 0);
    if (kept.length > 0) return kept;
    if (isComplete)
      this.#frozen = sections.map(({ key, items }) => ({ key, rowKeys: items.map((item) => item.key) }));
    return sections;
  }
}
