import styles from './skeleton_list_row.module.css';

/** A card of a list, with a picture, two lines and what stands below them. */
export const SkeletonListRow = () => (
  <div className={styles.row} aria-busy>
    <div>
      <i style={{ width: 56, height: 56, flex: 'none', borderRadius: 12 }} />
      <span className={styles.lines}>
        <i style={{ width: 140, height: 14 }} />
        <i style={{ width: 180, height: 12 }} />
      </span>
    </div>
    <i style={{ height: 2 }} />
    <i style={{ width: 120, height: 10 }} />
  </div>
);
