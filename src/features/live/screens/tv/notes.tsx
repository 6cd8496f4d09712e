import { tvScaled } from '#kit/layout/tv_scale.ts';
import styles from './notes.module.css';

export const TvLiveEmptyNote = ({ title, body }: { title: string; body?: string }) => (
  <div className={styles.note}>
    <b>{title}</b>
    {body && <p>{body}</p>}
  </div>
);

/** Placeholder rows shown while loading. */
export const TvLiveSkeletonList = ({
  count,
  height,
  gap,
}: {
  count: number;
  height: number;
  gap: number;
}) => (
  <div className={styles.skeleton} style={{ gap: tvScaled(gap) }}>
    {[...Array(count).keys()].map((at) => (
      <i key={at} style={{ height: tvScaled(height) }} />
    ))}
  </div>
);
