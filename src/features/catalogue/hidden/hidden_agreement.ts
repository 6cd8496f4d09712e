import { BackendRefusal, isFinalRefusal } from '#core/net/response_envelope.ts';
import { orNull } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { idsOf } from '#text/hidden_ids.ts';
import { withoutNumbers } from './earlier_forms.ts';
import {
  HIDDEN_CATEGORY_KINDS,
  type HiddenCategoryKind,
  NOTHING_HIDDEN,
  type SentHiddenCategories,
} from './hidden_categories.ts';
import type { HiddenCategoriesService, HiddenScope } from './hidden_categories_service.ts';
import {
  changesOfNumbers,
  type HiddenRecord,
  inNewList,
  isSameCategory,
  isSameSet,
  numbersAfter,
  renamedIn,
  undone,
  withChanges,
} from './hidden_record.ts';
import type { HiddenStorage } from './hidden_storage.ts';

const CATEGORIES_MS = 15_000;

export interface HiddenAgreementParts {
  readonly service: Pick<HiddenCategoriesService, 'fetchHiddenCategories' | 'uploadHiddenCategories'>;
  readonly storage: HiddenStorage;
  /** Asks the provider now. Null if it does not answer, and for a playlist that is not in use. */
  readonly askCategories: (
    scope: HiddenScope,
    kind: HiddenCategoryKind,
  ) => Promise<{ readonly shown: readonly Category[]; readonly now: readonly Category[] } | null>;
  /** Called whenever the stored choice may have changed. */
  readonly onChange: () => void;
}

export interface MovedList {
  readonly kind: HiddenCategoryKind;
  readonly categories: readonly Category[];
}

/**
 * Lets this device and the backend agree on what a profile hides. Names count where the backend keeps them. Otherwise only
 * what has changed since the last agreement does, because the numbers of another device may belong to another list.
 */
export class HiddenAgreement {
  constructor(private readonly parts: HiddenAgreementParts) {}

  /**
   * Returns whether everything is settled. Rejects when the backend does not answer. `onHeard` is called with its first
   * answer, `isWanted` returns false once another user has signed in.
   */
  async reach(
    scope: HiddenScope,
    isWanted: () => boolean,
    { onHeard = () => {}, moved = null as MovedList | null } = {},
  ) {
    const { service, storage, onChange } = this.parts;
    const isNew = !storage.isKnown(scope);
    const sent = await service.fetchHiddenCategories(scope).catch((error) => {
      // A host that lacks the call hides nothing. What was hidden on this device stays hidden.
      if (error instanceof BackendRefusal && error.status === 404) return isNew ? NOTHING_HIDDEN : null;
      throw error;
    });
    if (!isWanted() || !sent) return true;
    if (isNew)
      for (const kind of HIDDEN_CATEGORY_KINDS) {
        // Until they are understood, the numbers themselves count.
        const hidden = [...sent[kind].numbers].map((id) => ({ name: null, ids: [id] }));
        storage.write(scope, kind, { hidden, agreed: new Set(), awaitsList: false });
      }
    let isSettled = true;
    for (const kind of HIDDEN_CATEGORY_KINDS) {
      const settling = this.#settle(scope, kind, sent, isWanted, moved?.kind === kind ? moved : null);
      if (kind === HIDDEN_CATEGORY_KINDS[0]) {
        onChange();
        onHeard();
      }
      isSettled = (await settling) && isSettled;
    }
    return isSettled;
  }

  async #settle(
    scope: HiddenScope,
    kind: HiddenCategoryKind,
    sent: SentHiddenCategories,
    isWanted: () => boolean,
    moved: MovedList | null,
  ) {
    const { service, storage, askCategories, onChange } = this.parts;
    const { numbers, named } = sent[kind];
    const agreed = named?.numbers ?? storage.read(scope, kind).agreed;
    const isOther = !isSameSet(numbers, agreed);
    // They have to be newer than the numbers.
    const categories =
      isOther && (await waitAtMost(CATEGORIES_MS, askCategories(scope, kind).catch(orNull), null));
    if (!isWanted()) return true;
    const isUnderstood = !isOther || Boolean(categories);

    const kept = storage.read(scope, kind);
    const changes = storage.changes(scope)[kind] ?? [];
    let hidden = named ? withKnownNames(named.hidden, kept.hidden) : kept.hidden;
    if (named && moved) hidden = inNewList(withNumbersOf(hidden, kept.hidden), moved.categories);
    if (categories) {
      const { shown, now } = categories;
      const moved = inNewList(withChanges(hidden, renamedIn(hidden, shown, now)), now);
      hidden = withChanges(moved, changesOfNumbers(agreed, numbers, now));
    }
    hidden = withChanges(hidden, changes);
    // Those of the backend may still be the former provider's.
    if (kept.awaitsList) hidden = withoutNumbers(hidden);
    storage.write(scope, kind, { ...kept, hidden, agreed: isUnderstood ? numbers : agreed });
    onChange();

    // What another device has meant would be lost with the names.
    if (!isUnderstood && sent.takesNames) return false;
    const isKnownHere = isUnderstood && !kept.awaitsList;
    const wanted = isKnownHere ? idsOf(hidden) : numbersAfter(numbers, changes);
    if (changes.length === 0 && isSameSet(wanted, numbers)) return isUnderstood;
    try {
      await service.uploadHiddenCategories(scope, kind, wanted, sent.takesNames ? hidden : null);
    } catch (error) {
      if (!isFinalRefusal(error)) throw error;
      if (!isWanted()) return true;
      // The viewer sees what the backend holds.
      const present = storage.read(scope, kind);
      storage.write(scope, kind, { ...present, hidden: withChanges(present.hidden, undone(changes)) });
      storage.dropChanges(scope, kind, changes);
      onChange();
      return isUnderstood;
    }
    if (!isWanted()) return true;
    storage.dropChanges(scope, kind, changes);
    const next = isUnderstood ? wanted : numbersAfter(agreed, changes);
    storage.write(scope, kind, { ...storage.read(scope, kind), agreed: next });
    return isUnderstood;
  }
}

/** This device has a newer list. */
const withNumbersOf = (hidden: HiddenRecord, own: HiddenRecord): HiddenRecord =>
  hidden.map((category) => own.find((other) => isSameCategory(category, other)) ?? category);

/** Numbers that the backend has no name for keep the one that is known here. */
const withKnownNames = (hidden: HiddenRecord, known: HiddenRecord): HiddenRecord =>
  hidden.map(({ name, ids }) => ({
    name: name ?? known.find((other) => ids.some((id) => other.ids.includes(id)))?.name ?? null,
    ids,
  }));
