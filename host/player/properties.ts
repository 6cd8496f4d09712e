/**
 * What a page may set. libmpv has properties that write files ("log-file", "record-file") or take commands
 * from outside ("input-ipc-server").
 */
const SETTABLE = new Set([
  // Playback
  ...['pause', 'speed', 'volume', 'mute', 'ao-mute', 'keep-open', 'loop-file'],
  ...['vid', 'aid', 'sid', 'alang', 'slang', 'audio-delay', 'sub-delay', 'sub-fps'],
  // Reading
  ...[
    'cache',
    'cache-secs',
    'cache-pause',
    'cache-pause-wait',
    'network-timeout',
    'stream-lavf-o',
    'hls-bitrate',
  ],
  ...['demuxer-readahead-secs', 'demuxer-max-bytes', 'demuxer-max-back-bytes'],
  ...['demuxer-lavf-analyzeduration', 'demuxer-lavf-probesize'],
  // Decoding and showing
  ...['hr-seek', 'hr-seek-framedrop', 'framedrop', 'hwdec', 'hwdec-codecs', 'vd-lavc-threads'],
  ...['video-sync', 'osd-level', 'sub-scale', 'audio-stream-silence', 'ao-null-format'],
]);

/** Of the sound outputs only silence: "pcm" writes a file. */
export const isSettable = (property: string, value: string) =>
  SETTABLE.has(property) || (property === 'ao' && value === 'null');
