import type { Track } from '#platform/contract.ts';

const KINDS: Record<string, Track['kind']> = { video: 'video', audio: 'audio', sub: 'subtitle' };
/** Subtitles without text: only libmpv can draw them. */
const PICTURES = ['hdmv_pgs_subtitle', 'dvb_subtitle', 'dvb_teletext', 'dvd_subtitle', 'xsub'];

/** Reads libmpv's "track-list". */
export function readTracks(text: string) {
  const rows = (JSON.parse(text) as Record<string, unknown>[]).filter(
    (row) => String(row.type) in KINDS && !row.albumart,
  );
  const tracks = rows.map(readTrack);
  const selected = (kind: Track['kind']) =>
    tracks.find((track, at) => track.kind === kind && rows[at]?.selected)?.id ?? null;
  const subtitle = selected('subtitle');
  return {
    tracks,
    selected: { audio: selected('audio'), subtitle, video: selected('video') },
    hasPictureSubtitles: tracks.some(
      ({ kind, id, codec }) => kind === 'subtitle' && id === subtitle && PICTURES.includes(codec ?? ''),
    ),
  };
}

/** Reads from "track-list" by how many degrees to turn the picture clockwise. */
export function readRotation(text: string) {
  const rows = JSON.parse(text) as Record<string, unknown>[];
  return Number(rows.find(({ type, albumart }) => type === 'video' && !albumart)?.['demux-rotation'] ?? 0);
}

function readTrack(row: Record<string, unknown>): Track {
  const text = (name: string) => (typeof row[name] === 'string' ? row[name] : null);
  return {
    id: String(row.id),
    kind: KINDS[String(row.type)]!,
    title: text('title'),
    language: text('lang'),
    codec: text('codec'),
    isForced: row.forced === true,
    isExternal: row.external === true,
  };
}
