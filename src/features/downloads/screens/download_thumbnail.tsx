import { NetworkImage } from '#kit/images/network_image.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { DownloadEntry } from '../services/download_entry.ts';
import styles from './downloads.module.css';

export function DownloadThumbnail({ entry }: { entry: DownloadEntry }) {
  const { isCompactWidth } = useLayoutMetrics();
  return (
    <NetworkImage
      address={entry.posterUrl || entry.backdropUrl}
      width={isCompactWidth ? 60 : 72}
      height={isCompactWidth ? 86 : 104}
      className={`${styles.thumbnail} ${entry.status === 'completed' ? '' : styles.dimmed}`}
      fallback={<AppIcon glyph={entry.kind === 'movie' ? 'filmPlaceholder' : 'television'} size={22} />}
    />
  );
}
