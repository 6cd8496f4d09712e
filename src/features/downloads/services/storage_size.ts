/**
 * Sets the download quota and turns byte counts and speeds into short labels, in binary units, so
 * 1 MB is 1,048,576 bytes.
 */
const KB = 2 ** 10;
const MB = 2 ** 20;
const GB = 2 ** 30;

/** How much one profile may download. */
export const downloadQuotaBytes = 8 * GB;

/**
 * 1,536 bytes gives "2 KB", but 1,023 gives "0 MB".
 */
export function formatStorageSize(bytes: number) {
  if (bytes >= GB) return `${(bytes / GB).toFixed(1)} GB`;
  if (bytes >= MB) return `${Math.round(bytes / MB)} MB`;
  return bytes < KB ? '0 MB' : `${Math.round(bytes / KB)} KB`;
}

export const formatSpeed = (bytesPerSecond: number) =>
  bytesPerSecond >= MB
    ? `${(bytesPerSecond / MB).toFixed(1)} MB/s`
    : `${Math.round(bytesPerSecond / KB)} KB/s`;
