import { parseJson } from '#core/parse_json.ts';
import { objectsOf, rowOf, textsOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import { idsOf, type NamedCategory } from '#text/hidden_ids.ts';
import {
  forgetEarlierForm,
  formerNumbers,
  hasEarlierForm,
  namedByStored,
  readEarlierForm,
  withoutNumbers,
} from './earlier_forms.ts';
import { HIDDEN_CATEGORY_KINDS, type HiddenCategoryKind, hiddenCategoryFrom } from './hidden_categories.ts';
import type { HiddenScope } from './hidden_categories_service.ts';
import { type HiddenChange, type HiddenRecord, inNewList } from './hidden_record.ts';

const PREFIX = 'hidden_categories.';

/** What a profile hides of one kind in a playlist. */
export interface KeptHidden {
  readonly hidden: HiddenRecord;
  /** The numbers that this device and the backend agreed on last. */
  readonly agreed: ReadonlySet<string>;
  /** The playlist leads to another provider since, whose numbers are not known yet. */
  readonly awaitsList: boolean;
}

export type ChangesByKind = Partial<Record<HiddenCategoryKind, readonly HiddenChange[]>>;

export const nameOfScope = ({ profileId, playlistId }: HiddenScope) => `${profileId}|${playlistId}`;
const setKeyOf = (scope: HiddenScope, kind: HiddenCategoryKind) => `${PREFIX}${nameOfScope(scope)}.${kind}`;

/**
 * The device's copies. Beside each set of numbers, which earlier versions read, lies the record with the names. Of what is
 * not sent yet, there is one list for each profile and playlist.
 */
export class HiddenStorage {
  constructor(private readonly preferences: Preferences) {}

  /** Whether this device has ever heard what the profile hides. Empty sets are stored, too. */
  isKnown(scope: HiddenScope) {
    return HIDDEN_CATEGORY_KINDS.some(
      (kind) => this.preferences.getTexts(setKeyOf(scope, kind)) !== undefined,
    );
  }

  read(scope: HiddenScope, kind: HiddenCategoryKind): KeptHidden {
    const key = setKeyOf(scope, kind);
    const stored = rowOf(parseJson(this.preferences.getText(`${key}.record`)));
    return {
      hidden: objectsOf(stored.hidden).map(hiddenCategoryFrom),
      agreed: new Set(textsOf(stored.agreed)),
      awaitsList: stored.awaitsList === true,
    };
  }

  write(scope: HiddenScope, kind: HiddenCategoryKind, { hidden, agreed, awaitsList }: KeptHidden) {
    const key = setKeyOf(scope, kind);
    const record = JSON.stringify({ hidden, agreed: [...agreed].sort(), awaitsList });
    if (record === this.preferences.getText(`${key}.record`)) return;
    this.#set(`${key}.record`, record);
    // A new provider's numbers are not known yet. An earlier version would show everything without these.
    if (!awaitsList) this.#set(key, [...idsOf(hidden)].sort());
  }

  /** What the backend has not confirmed. */
  changes(scope: HiddenScope): ChangesByKind {
    const stored = rowOf(parseJson(this.preferences.getText(this.#changesKey(scope))));
    const read = (kind: HiddenCategoryKind) =>
      objectsOf(stored[kind]).map((row) => ({ ...hiddenCategoryFrom(row), isHidden: row.isHidden === true }));
    return Object.fromEntries(HIDDEN_CATEGORY_KINDS.map((kind) => [kind, read(kind)]));
  }

  hasChanges(scope: HiddenScope) {
    return this.preferences.getText(this.#changesKey(scope)) !== undefined;
  }

  /** Called when they are sent. Those that the viewer has made since are kept. */
  dropChanges(scope: HiddenScope, kind: HiddenCategoryKind, sent: readonly HiddenChange[]) {
    const changes = this.changes(scope);
    const texts = new Set(sent.map((change) => JSON.stringify(change)));
    const left = changes[kind]?.filter((change) => !texts.has(JSON.stringify(change))) ?? [];
    this.writeChanges(scope, { ...changes, [kind]: left });
  }

  /** Gives them the numbers of a new list. */
  followChanges(scope: HiddenScope, kind: HiddenCategoryKind, categories: readonly NamedCategory[]) {
    const changes = this.changes(scope);
    const moved = (changes[kind] ?? []).flatMap(({ isHidden, ...category }) =>
      inNewList([category], categories).map((found) => ({ ...found, isHidden })),
    );
    this.writeChanges(scope, { ...changes, [kind]: moved });
  }

  /** Called when the playlist leads to another provider. Names are all that is left. */
  forgetNumbers(scope: HiddenScope) {
    const changes = this.changes(scope);
    for (const kind of HIDDEN_CATEGORY_KINDS) {
      const kept = this.read(scope, kind);
      this.write(scope, kind, { ...kept, hidden: withoutNumbers(kept.hidden), awaitsList: true });
      changes[kind] = changes[kind]?.flatMap((change) => (change.name ? { ...change, ids: [] } : [])) ?? [];
    }
    this.writeChanges(scope, changes);
  }

  writeChanges(scope: HiddenScope, changes: ChangesByKind) {
    const key = this.#changesKey(scope);
    if (Object.values(changes).some(({ length }) => length > 0)) this.#set(key, JSON.stringify(changes));
    else void this.preferences.remove(key).catch(ignoreExpectedFailure);
  }

  /** Everybody on this device who has hidden something in the playlist, or nothing. */
  scopesOf(playlistId: string): readonly HiddenScope[] {
    const ends = HIDDEN_CATEGORY_KINDS.map((kind) => `|${playlistId}.${kind}`);
    const profileIds = this.preferences.keys().flatMap((key) => {
      const end = key.startsWith(PREFIX) && ends.find((each) => key.endsWith(each));
      return end ? key.slice(PREFIX.length, -end.length) : [];
    });
    return [...new Set(profileIds)].map((profileId) => ({ profileId, playlistId }));
  }

  /** Takes over what an earlier version has stored, once. */
  takeEarlierForm(scope: HiddenScope) {
    const key = `${PREFIX}${nameOfScope(scope)}`;
    if (!hasEarlierForm(this.preferences, key)) return;
    const { kinds, changes } = readEarlierForm(this.preferences, key);
    for (const kind of HIDDEN_CATEGORY_KINDS) if (kinds[kind]) this.write(scope, kind, kinds[kind]);
    this.writeChanges(scope, changes);
    forgetEarlierForm(this.preferences, key);
  }

  nameNumbers(scope: HiddenScope, kind: HiddenCategoryKind, stored: readonly NamedCategory[]) {
    this.takeEarlierForm(scope);
    const kept = this.read(scope, kind);
    this.write(scope, kind, { ...kept, hidden: namedByStored(kept.hidden, stored) });
  }

  formerNumbers(scope: HiddenScope, kind: HiddenCategoryKind) {
    return formerNumbers(this.preferences, `${PREFIX}${nameOfScope(scope)}`, kind);
  }

  /** Called at sign-out. */
  async forget() {
    const keys = this.preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all(keys.map((key) => this.preferences.remove(key)));
  }

  #changesKey(scope: HiddenScope) {
    return `${PREFIX}${nameOfScope(scope)}.changes`;
  }

  #set(key: string, value: string | string[]) {
    void this.preferences.set(key, value).catch(ignoreExpectedFailure);
  }
}
