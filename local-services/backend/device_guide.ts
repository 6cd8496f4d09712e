/*
 * Keeps the programme guide that a device uploads for a playlist, and decides when a device should
 * be asked for one. A response carries the wish with its limits. The device then posts its
 * channels, which are cut to size, read row by row and stored under the playlist's key in the
 * household. Ended programmes are left out on reading, so the stored guide stays as it was
 * uploaded until the next upload replaces it.
 */
import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { HOUR_MS, isYoungerThan } from '../durations.ts';
import { dateOf, integerOf, listOf, recordOf, textOf, trimmedTextOf } from '../unknown.ts';
import type { SignedIn } from './calls.ts';
import { hasListGuide } from './guide/guide_note.ts';
import type { Household } from './household.ts';
import { findPlaylist, playlistFor } from './playlists.ts';
import { bodyOf, done, routes } from './routes.ts';

export interface UploadedChannel {
  streamId: number;
  /** Absent from devices that do not send it. */
  channelKey?: string | undefined;
  name: string;
  category: string;
  programmes: { title: string; description: string; start: string; end: string }[];
}
interface StoredGuide {
  uploadedAt: number;
  channels: UploadedChannel[];
}

const MOST_CHANNELS = 80;
const MOST_PROGRAMMES = 12;
/** By then most of the uploaded programmes have ended. */
const KEPT_MS = 4 * HOUR_MS;

const keyOf = (playlistId: string) => `playlist/${playlistId}/device-guide`;

/** The channels that a device has uploaded, with the programmes that have not ended. */
export const deviceGuideOf = (household: Household, playlistId: string): UploadedChannel[] =>
  (household.get<StoredGuide>(keyOf(playlistId))?.channels ?? []).map((channel) => ({
    ...channel,
    programmes: channel.programmes.filter(({ end }) => Date.parse(end) > Date.now()),
  }));

/**
 * Added to a response, this asks the device for a guide when there is no recent one for the active playlist.
 */
export function deviceGuideRequest(context: Context<SignedIn>): { deviceEpg?: Api.DeviceGuideWish } {
  const playlist = playlistFor(context);
  // Only an XTREAM playlist without a guide from its list gets the wish. Without an active
  // playlist nothing is asked either.
  if (playlist?.type !== 'XTREAM' || hasListGuide(context.var.household, playlist)) return {};
  // A playlist without a stored guide counts as uploaded at time 0, far more than four hours ago,
  // so the device is asked.
  if (isYoungerThan(KEPT_MS, context.var.household.get<StoredGuide>(keyOf(playlist.id))?.uploadedAt ?? 0))
    return {};
  const categoryPatterns = [
    'sport|deport',
    'general|entertain|nation|nacion',
    'news|info|notici',
    'cine|movie|film',
  ];
  return {
    deviceEpg: {
      wanted: true,
      playlistId: playlist.id,
      maxChannels: 60,
      maxProgrammes: 10,
      refreshAfterS: 900,
      categoryPatterns,
    },
  };
}

export const deviceGuideRoutes = () =>
  routes().post('/live/device-epg', async (context) => {
    const body = await bodyOf(context);
    const { household } = context.var;
    const { id } = findPlaylist(household, textOf(body.playlistId));
    // Rows are cut before they are read, so a row without a usable id still takes one of the 80
    // places. The wish asks for 60 channels, which leaves some room.
    const channels = listOf(body.channels).slice(0, MOST_CHANNELS).map(recordOf).flatMap(readChannel);
    await household.put(keyOf(id), { uploadedAt: Date.now(), channels } satisfies StoredGuide);
    return done(context);
  });

/**
 * Gives an array of one channel or none, so that flatMap drops a row without a streamId. A missing
 * name or category becomes empty text instead.
 */
function readChannel(row: Record<string, unknown>): UploadedChannel[] {
  const streamId = integerOf(row.streamId);
  const programmes = listOf(row.programmes)
    .slice(0, MOST_PROGRAMMES)
    .map(recordOf)
    .flatMap((programme) => {
      const [title, start, end] = [
        trimmedTextOf(programme.title),
        dateOf(programme.start),
        dateOf(programme.stop),
      ];
      // A programme without title, start or end is dropped, but its channel stays.
      return title && start && end
        ? [{ title, description: textOf(programme.description) ?? '', start, end }]
        : [];
    });
  if (streamId === undefined) return [];
  const [channelKey, name = '', category = ''] = [row.channelKey, row.name, row.category].map(textOf);
  return [{ streamId, channelKey, name, category, programmes }];
}
