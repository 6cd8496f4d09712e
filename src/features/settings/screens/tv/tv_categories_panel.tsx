/*
 * Edits which categories are hidden on a television, one kind at a time. The chosen kind drives
 * useCategoryEditor, which supplies the list, the language groups and the counts for everything
 * below the chips. Bulk chips and buttons change visibility through the editor, while a single
 * tile toggles itself in the catalogue's hiddenCategories store. The kind is also written to the
 * settings memory, so that the panel reopens on it.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type HiddenCategoryKind, useCatalogue } from '#features/catalogue';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { LoadFailedPanel } from '#kit/panels/panels.tsx';
import { TvChoiceChip, TvOptionRow, TvPillButton, TvRowGroup } from '#kit/tv_dialogs/tv_rows.tsx';
import { TvTwoColumnGrid } from '#kit/tv_dialogs/tv_two_column_grid.tsx';
import type { Category } from '#provider/catalogue/records.ts';
import { useSettings } from '../../settings_services.ts';
import { useCategoryEditor } from '../use_category_editor.ts';
import styles from './tv_categories_panel.module.css';

/**
 * The order sets both the chips on screen and the index that the focus list starts from.
 */
const KINDS = [
  ['live', 'tvV2.nav.live'],
  ['movies', 'explorer.filters.movies'],
  ['series', 'explorer.filters.series'],
] as const;

export function TvCategoriesPanel() {
  const { t } = useTranslation();
  const { tvSettingsMemory } = useSettings();
  // Read from the memory as the starting value only; later changes go through selectKind.
  const [kind, setKind] = useState(tvSettingsMemory.categoryKind);
  const editor = useCategoryEditor(kind);
  const { categories, groups, labelOf } = editor;
  // Gates the show all and hide all buttons as well as the grid. Without categories the panel
  // offers a retry if the editor has one, and otherwise the loading or empty text.
  const hasCategories = categories.length > 0;
  // Both writes are needed: the memory is a plain assignment that redraws nothing, and the state
  // alone would be lost when the panel closes. The grid is keyed by kind, so a switch builds a new
  // grid instead of reusing the old one with its inner state.
  const selectKind = (next: HiddenCategoryKind) => {
    tvSettingsMemory.categoryKind = next;
    setKind(next);
  };
  return (
    <div className={styles.panel}>
      {editor.scope && <p className={styles.scope}>{t('tvV2.settings.categories.scope', editor.scope)}</p>}
      <TvFocusList firstIndex={KINDS.findIndex(([value]) => value === kind)} className={styles.kinds}>
        {KINDS.map(([value, key]) => (
          <TvChoiceChip
            key={value}
            label={t(key)}
            selected={value === kind}
            onActivate={() => selectKind(value)}
          />
        ))}
        <i />
        {hasCategories &&
          (['showAll', 'hideAll'] as const).map((action) => (
            <TvPillButton
              key={action}
              label={t(`settings.hiddenCategories.${action}`)}
              height={42}
              fontSize={16}
              onActivate={() => editor.setHidden(categories, action === 'hideAll')}
            />
          ))}
      </TvFocusList>
      {groups.length > 0 && (
        <TvRowGroup title={t('settings.hiddenCategories.byLanguage')}>
          <TvFocusList className={styles.groups}>
            {groups.map((group) => {
              // A press hides the rest of a partly hidden group and shows a completely hidden one.
              // With 3 of 12 hidden, 3 < 12 is true and all 12 become hidden; with 12 of 12 it is
              // false and all are shown.
              const hidden = editor.countHidden(group.categories);
              const total = group.categories.length;
              return (
                <TvChoiceChip
                  key={group.code}
                  label={t('tvV2.settings.categories.countOf', { name: group.code, hidden, total })}
                  height={36}
                  fontSize={15}
                  selected={hidden === total}
                  onActivate={() => editor.setHidden(group.categories, hidden < total)}
                />
              );
            })}
          </TvFocusList>
        </TvRowGroup>
      )}
      {hasCategories ? (
        <TvTwoColumnGrid key={kind} columnGap={16} rowGap={8}>
          {categories.map((category) => (
            <CategoryTile
              key={category.id}
              kind={kind}
              category={category}
              label={labelOf(category)}
              isHidden={editor.isHidden(category)}
            />
          ))}
        </TvTwoColumnGrid>
      ) : editor.retry ? (
        <LoadFailedPanel onRetry={editor.retry} />
      ) : (
        <p className={styles.empty}>
          {t(editor.isLoading ? 'settings.hiddenCategories.loading' : 'settings.hiddenCategories.empty')}
        </p>
      )}
      <p className={styles.muted}>{t('tvV2.settings.categories.footer')}</p>
    </div>
  );
}

/**
 * Memoised so that toggling one category need not redraw the tiles whose props stay the same.
 */
const CategoryTile = memo(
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
     * Turned into data-hidden only when true. React omits an undefined attribute but would write
     * false out as text, which a selector for the bare attribute would still match.
     */
    isHidden: boolean;
  }) => {
    const { t } = useTranslation();
    // Fetched inside the tile so that no fresh callback prop undoes the memo.
    const { hiddenCategories } = useCatalogue();
    return (
      <div className={styles.tile} data-hidden={isHidden || undefined}>
        <TvOptionRow
          label={label}
          onActivate={() => void hiddenCategories.toggleHiddenCategories(kind, category.id)}
          trailing={
            <b>{t(isHidden ? 'settings.hiddenCategories.hidden' : 'settings.hiddenCategories.visible')}</b>
          }
        />
      </div>
    );
  },
);
