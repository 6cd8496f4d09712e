import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { ChannelCategory } from '../services/records.ts';
import styles from './cards.module.css';
import { percentOf, STATUS_COLOURS, scoreColour } from './formats.ts';
import { IconSquare, ScorePill, StatusBar } from './marks.tsx';
import { useCategoryName } from './use_category_name.ts';

export function CategoryHealthCard({
  category,
  onTap,
  handle,
}: {
  category: ChannelCategory;
  onTap: () => void;
  handle?: ReactNode;
}) {
  const { t } = useTranslation();
  const categoryName = useCategoryName();
  const { name, count, up, slow, down } = category;
  const percent = category.scanned ? percentOf(up, up + slow + down) : null;
  const isScanned = percent !== null;
  const colour = scoreColour(percent);
  return (
    <div className={styles.row} style={{ '--accent': colour }}>
      <button type="button" className={styles.main} onClick={onTap}>
        <IconSquare glyph={isScanned ? 'categoryScanned' : 'categoryNotScanned'} colour={colour} />
        <span className={styles.text}>
          <strong dir="auto">{categoryName(name)}</strong>
          {isScanned && <StatusBar counts={category} isThin />}
          <small>
            {isScanned
              ? (['up', 'slow', 'down'] as const).map((status, index) => (
                  <span key={status}>
                    {index > 0 && ' · '}
                    <span style={{ color: STATUS_COLOURS[status] }}>{category[status]}</span>
                  </span>
                ))
              : t('channelHealth.tapToScan')}
          </small>
        </span>
        <span className={styles.end}>
          <ScorePill percent={percent} />
          <small>{count}</small>
        </span>
      </button>
      {handle}
    </div>
  );
}
