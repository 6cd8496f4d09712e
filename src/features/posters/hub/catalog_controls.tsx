import { useTranslation } from 'react-i18next';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useCatalogLayout } from '../records/catalog_layout.ts';
import { PressableCard } from '../tiles/pressable_card.tsx';
import styles from './catalog_controls.module.css';

export function CatalogSearchField({
  value,
  onChange,
  hint,
}: {
  value: string;
  onChange: (text: string) => void;
  hint: string;
}) {
  const { t } = useTranslation();
  return (
    <label className={styles.search}>
      <AppIcon glyph="search" size={20} />
      <input
        type="search"
        enterKeyHint="search"
        value={value}
        placeholder={hint}
        aria-label={hint}
        onChange={({ target }) => onChange(target.value)}
      />
      {value && (
        <button
          type="button"
          aria-label={t('catalog.clearSearch')}
          title={t('catalog.clearSearch')}
          onClick={() => onChange('')}
        >
          <AppIcon glyph="close" size={18} />
        </button>
      )}
    </label>
  );
}

/** A translucent button over artwork. The glyph "back" gives the header's back chevron. */
export const RoundIconButton = ({
  glyph,
  label,
  onTap,
}: {
  glyph: Glyph;
  label: string;
  onTap: () => void;
}) => (
  <PressableCard label={label} onTap={onTap} className={styles.round}>
    <AppIcon glyph={glyph === 'back' ? 'chevronLeft' : glyph} />
  </PressableCard>
);

export const CatalogFilterChip = ({
  label,
  count,
  selected,
  onTap,
}: {
  label: string;
  count?: string | undefined;
  selected: boolean;
  onTap: () => void;
}) => (
  <button type="button" className={styles.chip} aria-pressed={selected} onClick={onTap}>
    {label}
    {count && <small>{count}</small>}
  </button>
);

export function AllCategoriesCard({ onTap }: { onTap: () => void }) {
  const { t } = useTranslation();
  const { wide, pageMargin } = useCatalogLayout();
  return (
    <div style={{ paddingInline: pageMargin }}>
      <PressableCard
        label={t('catalog.allCategories')}
        onTap={onTap}
        liftOnHover={wide}
        className={styles.allCategories}
        style={wide ? { maxWidth: 520 } : undefined}
      >
        <span className={styles.row}>
          <AppIcon glyph="categories" size={40} className={styles.categoriesIcon} />
          <span>
            {t('catalog.allCategories')}
            <small>{t('catalog.allCategoriesSub')}</small>
          </span>
          <AppIcon glyph="chevronRight" />
        </span>
      </PressableCard>
    </div>
  );
}
