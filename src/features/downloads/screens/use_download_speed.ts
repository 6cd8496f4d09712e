import { useEffect, useRef, useState } from 'react';
import type { DownloadEntry } from '../services/download_entry.ts';

const WINDOW_MS = 6000;

/** Bytes per second over the last few seconds; null unless the download has been running for two reports. */
export function useDownloadSpeed(entry: DownloadEntry) {
  const samples = useRef<{ id: string; at: number; bytes: number }[]>([]);
  const [speed, setSpeed] = useState<number | null>(null);
  useEffect(() => {
    const now = { id: entry.id, at: performance.now(), bytes: entry.receivedBytes };
    // Fewer bytes than before mean that the transfer has started again from zero.
    const recent = samples.current.filter(
      ({ id, at, bytes }) => id === now.id && now.at - at <= WINDOW_MS && bytes <= now.bytes,
    );
    samples.current = entry.status === 'running' ? [...recent, now] : [];
    const [first = now] = samples.current;
    setSpeed(now.at > first.at ? ((now.bytes - first.bytes) * 1000) / (now.at - first.at) : null);
  }, [entry]);
  return speed;
}
