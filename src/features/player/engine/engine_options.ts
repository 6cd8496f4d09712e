import type { DeviceRecord } from '#core/device_facts.ts';

/** Properties of libmpv, in the order in which they are set. */
export type EngineOptions = readonly (readonly [property: string, value: string])[];

export interface StreamKind {
  readonly isLive: boolean;
  readonly device: Pick<DeviceRecord, 'isTvDevice' | 'performanceTier'>;
}

/**
 * Channels start fast and stay close to the live edge; films buffer more, to survive a weak network. Only
 * films let ffmpeg reconnect: it takes the end of a live playlist without a length for a broken connection.
 * `StallWatch` reopens channels.
 */
export function engineOptions({ isLive, device }: StreamKind): EngineOptions {
  const tier = device.performanceTier;
  const isLow = tier === 'low';
  const isLowTv = isLow && device.isTvDevice;
  const ofChannel: EngineOptions = [
    ['cache', 'yes'],
    ['demuxer-readahead-secs', isLowTv ? '3' : '5'],
    ['cache-secs', isLowTv ? '4' : '10'],
    ['cache-pause', 'yes'],
    ['cache-pause-wait', '1'],
    ['network-timeout', '10'],
    ['demuxer-lavf-analyzeduration', isLowTv ? '1' : '2'],
    ['demuxer-lavf-probesize', isLowTv ? '500000' : '2000000'],
    ['keep-open', 'no'],
    ['osd-level', '0'],
    ['audio-stream-silence', 'yes'],
    ['video-sync', 'display-resample'],
    ['hwdec-codecs', 'h264,hevc'],
  ];
  const roomOfFilm: EngineOptions = [
    ['cache', 'yes'],
    ['demuxer-readahead-secs', '15'],
    ['cache-secs', '30'],
    ['cache-pause-wait', '1'],
  ];
  const ofFilm: EngineOptions = [
    ['network-timeout', '15'],
    ['stream-lavf-o', 'reconnect=1,reconnect_streamed=1,reconnect_delay_max=10,reconnect_on_network_error=1'],
    ['hr-seek', 'yes'],
    ['hr-seek-framedrop', 'yes'],
    ...(isLow ? [] : roomOfFilm),
    ['demuxer-lavf-analyzeduration', isLowTv ? '1' : '2'],
    ['demuxer-lavf-probesize', isLowTv ? '1000000' : '2000000'],
  ];
  const lowFilm: EngineOptions = [
    ['cache', 'yes'],
    ['demuxer-readahead-secs', '5'],
    ['cache-secs', '10'],
  ];
  return [
    ...(isLive ? ofChannel : ofFilm),
    ['hwdec', 'auto-copy-safe'],
    ['framedrop', 'no'],
    ['demuxer-max-bytes', { low: '32MiB', mid: '64MiB', high: '128MiB' }[tier]],
    ['demuxer-max-back-bytes', { low: '16MiB', mid: '32MiB', high: '64MiB' }[tier]],
    ['vd-lavc-threads', tier === 'high' ? '0' : '2'],
    ...(!isLive && isLow ? lowFilm : []),
  ];
}

const FILM_FILE = /\.(?:mkv|mp4|m4v|mov|avi|webm)(?:\?|$)/i;

/**
 * Small servers at home refuse a channel when a part of it is requested, as ffmpeg does to find out whether it can
 * seek. Only replays, and films that are listed as channels, have to be read like that.
 */
export const channelReading = (address: string, isReplay = false) =>
  ['stream-lavf-o', isReplay || FILM_FILE.test(address) ? '' : 'seekable=0'] as const;

/** The picture is drawn smaller than it is shown on devices that cannot keep up with it. */
export const renderScaleOf = ({ isTvDevice, performanceTier }: StreamKind['device']) =>
  performanceTier !== 'low' ? 1 : isTvDevice ? 0.4 : 0.85;
