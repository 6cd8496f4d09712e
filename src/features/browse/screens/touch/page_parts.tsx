import type { ReactNode } from 'react';
import { CatalogueFilterChip } from '../hub/catalogue_controls.tsx';
import { useCatalogueLayout } from '../hub/catalogue_layout.ts';
import type { FilterChip } from '../shared/page_state.ts';
import styles from './pages.module.css';

/** The free space below a page's content, in pixels. */
export const END_CLEARANCE = 100;

/** The frame of a pushed catalogue page, with a glow of this colour at its top. */
export function CataloguePage({ glow, children }: { glow?: string; children: ReactNode }) {
  const { wide, sectionTitleSize } = useCatalogueLayout();
  return (
    <div
      className={styles.page}
      data-wide={wide || undefined}
      style={{ '--glow': glow, '--section-title': `${sectionTitleSize}px` }}
    >
      {children}
    </div>
  );
}

export const FilterChipRow = ({ chips }: { chips: readonly FilterChip[] }) =>
  chips.length > 0 && (
    <div className={styles.chips}>
      {chips.map((chip) => (
        <CatalogueFilterChip key={chip.label} {...chip} />
      ))}
    </div>
  );
