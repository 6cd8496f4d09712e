import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import type { DownloadEntry } from '../services/download_entry.ts';
import styles from './downloads.module.css';

export function DownloadThumbnail({ entry, posterUrl }: { entry: DownloadEntry; posterUrl: string | null }) {
  const { isCompactWidth } = useLayoutMetrics();
  const { title: name, backdropUrl = null, status } = entry;
  return (
    <TitlePicture
      title={{ name, posterUrl, backdropUrl }}
      frame="upright"
      width={isCompactWidth ? 60 : 72}
      height={isCompactWidth ? 86 : 104}
      className={`${styles.thumbnail} ${status === 'completed' ? '' : styles.dimmed}`}
    />
  );
}
