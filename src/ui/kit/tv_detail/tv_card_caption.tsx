import type { ReactNode } from 'react';
import styles from './tv_card_caption.module.css';

/** The texts below every card: a name on up to two lines, and one short fact about it. */
export const TvCardCaption = ({
  name,
  detail,
  isCentred = false,
  isDimmed = false,
}: {
  name: string;
  detail?: ReactNode;
  isCentred?: boolean;
  isDimmed?: boolean | undefined;
}) => (
  <div className={styles.caption} data-centred={isCentred || undefined} data-dimmed={isDimmed || undefined}>
    <p dir="auto">{name}</p>
    {detail && <small dir="auto">{detail}</small>}
  </div>
);

/** The height of a `TvCardCaption` in design units. Arabic has taller lines. */
export function captionHeight({ hasDetail = false } = {}) {
  const line = document.dir === 'rtl' ? 1.65 : 1.25;
  return 12 + 2 * 15 * line + (hasDetail ? 2 + 14 * line : 0);
}
