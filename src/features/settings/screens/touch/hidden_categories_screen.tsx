/*
 * Lets the user hide or show catalogue categories of one kind at a time, singly or in bulk. The
 * chosen kind feeds useCategoryEditor, whose categories are narrowed by the search text into the
 * list that the rows, the counts and the two bulk buttons share. Bulk changes, from those buttons
 * or from a language group, go through the editor and offer an undo. A single row's switch goes
 * straight to the catalogue's hiddenCategories store instead, without a snack bar. Kind and search
 * text are separate state, so switching kind keeps the text.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type HiddenCategoryKind, useCatalogue } from '#features/catalogue';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SegmentedControl, SwitchRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { LoadFailedPanel } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { Category } from '#provider/catalogue/records.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import { useCategoryEditor } from '../use_category_editor.ts';
import { useFeatureUsed } from '../use_feature_used.ts';
import styles from './hidden_categories_screen.module.css';

/**
 * Pairs each kind with the translation key of its segment. The order here is the order on screen.
 */
const KINDS = [
  ['live', 'navigation.liveTv'],
  ['movies', 'favorites.movies'],
  ['series', 'favorites.series'],
] as const;

export function HiddenCategoriesScreen() {
  const { t } = useTranslation();
  const screen = useScreen();
  const [kind, setKind] = useState<HiddenCategoryKind>('live');
  const [query, setQuery] = useState('');
  const editor = useCategoryEditor(kind);
  useFeatureUsed('hiddenCategories');

  // The query and each name go through the same comparableWords, so both sides of the match are in
  // the same form. The match is made on name, not on the label the row shows.
  const wanted = comparableWords(query);
  const listed = editor.categories.filter(({ name }) => hasWords(comparableWords(name), wanted));
  const count = listed.length;
  // Counted within the listed rows, not the whole kind. With 5 rows listed and 5 hidden, the hide
  // button gets no onPress; with 0 hidden, the show button gets none; with 2 hidden, both work.
  const hiddenCount = editor.countHidden(listed);

  // Shared by the language groups and the two bulk buttons. The message counts the categories
  // passed in, including those that already had the wanted state: hiding 12 of which 3 were hidden
  // reports 12.
  const applyBulkVisibility = (categories: readonly Category[], hide: boolean) => {
    // The editor hands back the function that reverses this one change. The snack bar's action
    // holds it, so the undo stays tied to this change even if the kind or the search text is
    // altered meanwhile.
    const undo = editor.setHidden(categories, hide);
    const text = t(`settings.hiddenCategories.${hide ? 'bulkHidden' : 'bulkShown'}`, {
      count: categories.length,
    });
    // An earlier bulk message is taken away first, so the undo on display belongs to the latest
    // change.
    screen.snackBars.hideCurrent();
    showSnackBar(screen, text, {
      durationMs: 4000,
      action: { label: t('settings.hiddenCategories.undo'), onPress: () => void undo() },
    });
  };

  return (
    <RowPage>
      <p>
        {t('settings.hiddenCategories.help')}{' '}
        {editor.scope && t('settings.hiddenCategories.scope', editor.scope)}
      </p>
      <SegmentedControl
        label={t('settings.hiddenCategories.title')}
        value={kind}
        onChange={setKind}
        options={KINDS.map(([value, key]) => {
          // Asked for each kind, not just the chosen one, so the other segments show their numbers
          // too. A count of 4 gives the title followed by (4); a count of 0 gives the bare title.
          const hidden = editor.hiddenCountOfKind(value);
          return { value, label: hidden > 0 ? `${t(key)} (${hidden})` : t(key) };
        })}
      />
      <FormTextField
        value={query}
        onChange={setQuery}
        hint={t('settings.hiddenCategories.search')}
        action="done"
        trailing={
          <span className={styles.searchIcon}>
            <AppIcon glyph="search" size={20} colour="var(--veil-50)" />
          </span>
        }
      />
      {!query && editor.groups.length > 0 && (
        <RowGroup
          title={t('settings.hiddenCategories.byLanguage')}
          note={t('settings.hiddenCategories.byLanguageHelp')}
        >
          <div className={styles.groups}>
            {editor.groups.map(({ code, categories }) => {
              // With 12 categories in a group, 3 hidden reads 3/12, while 0 or 12 hidden reads
              // just 12; the icon and the pressed state tell those two apart.
              const hidden = editor.countHidden(categories);
              // Decides what a press does: a partly hidden group is hidden completely first, and
              // only a completely hidden one is shown again.
              const isAllHidden = hidden === categories.length;
              return (
                <button
                  key={code}
                  type="button"
                  aria-pressed={isAllHidden}
                  onClick={() => applyBulkVisibility(categories, !isAllHidden)}
                >
                  <AppIcon glyph={isAllHidden ? 'hiddenCategories' : 'visible'} size={16} />
                  <span dir="ltr">{`${code} · ${hidden === 0 || isAllHidden ? '' : `${hidden}/`}${categories.length}`}</span>
                </button>
              );
            })}
          </div>
        </RowGroup>
      )}
      {count > 0 && (
        <div className={styles.bulk}>
          <ActionButton
            icon="hiddenCategories"
            label={
              query
                ? t('settings.hiddenCategories.hideResults', { count })
                : t('settings.hiddenCategories.hideAll')
            }
            onPress={hiddenCount < count ? () => applyBulkVisibility(listed, true) : undefined}
          />
          <ActionButton
            icon="visible"
            label={
              query
                ? t('settings.hiddenCategories.showResults', { count })
                : t('settings.hiddenCategories.showAll')
            }
            onPress={hiddenCount > 0 ? () => applyBulkVisibility(listed, false) : undefined}
          />
        </div>
      )}
      {count > 0 ? (
        <RowGroup>
          {listed.map((category) => (
            <CategoryRow
              key={category.id}
              kind={kind}
              category={category}
              label={editor.labelOf(category)}
              isHidden={editor.isHidden(category)}
            />
          ))}
        </RowGroup>
      ) : (
        <div className={styles.empty}>
          {editor.isLoading ? (
            <Spinner size={28} />
          ) : editor.retry ? (
            <LoadFailedPanel onRetry={editor.retry} />
          ) : (
            t('settings.hiddenCategories.empty')
          )}
        </div>
      )}
    </RowPage>
  );
}

/** Memoised because a playlist can have a thousand categories, and a switch changes one of them. */
const CategoryRow = memo(
  ({
    kind,
    category,
    label,
    isHidden,
  }: {
    kind: HiddenCategoryKind;
    category: Category;
    label: string;
    /**
     * The switch shows the reverse of this: on means visible.
     */
    isHidden: boolean;
  }) => {
    // Read here rather than passed in as a callback, because a function made anew on each render
    // of the screen would defeat the memo.
    const { hiddenCategories } = useCatalogue();
    return (
      <div className={styles.row} data-hidden={isHidden || undefined}>
        <SwitchRow
          label={label}
          icon={isHidden ? 'hiddenCategories' : 'visible'}
          iconColour={isHidden ? 'var(--error-colour)' : '#ffffff66'}
          value={!isHidden}
          onChange={() => void hiddenCategories.toggleHiddenCategories(kind, category.id)}
        />
      </div>
    );
  },
);
