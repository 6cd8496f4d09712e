import { useTranslation } from 'react-i18next';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './see_all_card.module.css';

/** The last card of a row, which opens the whole list. A button in the heading would be on a remote's way up. */
export function SeeAllCard({
  glyph,
  detail,
  height,
  focusNode,
  onTap,
}: {
  glyph: Glyph;
  detail?: string;
  /** In pixels. */
  height: number;
  focusNode: FocusNode;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  return (
    <PressableSurface shape="landscape" onTap={onTap} focusNode={focusNode} label={t('explorer.seeAll')}>
      {() => (
        <div className={styles.card} style={{ height }}>
          <AppIcon glyph={glyph} size="2em" />
          <b>{t('explorer.seeAll')}</b>
          {detail && <span>{detail}</span>}
        </div>
      )}
    </PressableSurface>
  );
}
