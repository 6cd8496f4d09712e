/*
 * Small controls for browsing the catalogue: a round glyph button, a filter chip and a card that
 * leads to the categories. They keep no state; the parent passes what is shown and a callback for
 * the tap. The card alone reads the layout metrics, to tell a compact window from a wide one.
 */
import { useTranslation } from 'react-i18next';
import { PressableCard } from '#features/posters';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './catalogue_controls.module.css';
import { useCatalogueLayout } from './catalogue_layout.ts';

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

export const CatalogueFilterChip = ({
  label,
  count,
  selected,
  onTap,
}: {
  label: string;
  /**
   * Shown as it is. Undefined or an empty text leaves the small text out, while the text "0" is
   * still shown.
   */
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
  // When `wide`, which includes televisions, the card may lift on hover and stops growing at 520
  // pixels. Otherwise it has no such limit.
  const { wide } = useCatalogueLayout();
  return (
    <div style={{ paddingInline: 'var(--page-margin)' }}>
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
