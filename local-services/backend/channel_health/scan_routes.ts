/*
 * Serves the channel categories, scans, single probes, search and health history of a playlist. A
 * request first opens the channel list, which may still be kept from the last one. Work that
 * requests streams then waits for its turn in the playlist's queue, reads the stored records,
 * takes connections, probes, and saves. The records must be read inside the turn, because each
 * ScanRecords works on its own copy and would otherwise overwrite what the scan before it has
 * saved. Answers are built from measured channels, so an interrupted scan shows fewer results
 * rather than bad ones.
 */
import type { Context } from 'hono';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { isYoungerThan } from '../../durations.ts';
import { missing, type SignedIn } from '../calls.ts';
import { findPlaylist, type Playlist } from '../playlists.ts';
import { providerKey } from '../provider_clients/provider_client.ts';
import { Refused } from '../refused.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { type Channel, readChannels } from './channel_list.ts';
import { busy, type FreeConnections } from './free_connections.ts';
import { type Probe, probeDeeply, probeStream } from './probe.ts';
import { ScanRecords } from './scan_records.ts';

const LIST_KEPT_MS = 300_000;
/** A scan that is not forced is answered from a run younger than this. */
const RUN_KEPT_MS = 600_000;
/**
 * Matters for forced scans alone: others are answered from a run this young.
 */
const COOLDOWN_MS = 15_000;
/** Clients wait 120 s. The next scan begins with the channels that are not reached in this time. */
const SCAN_BUDGET_MS = 90_000;
/**
 * Caps the parallel probes even when the account has more connections free.
 */
const MOST_CONNECTIONS = 4;
/**
 * Bounds both the channels of one scan and the rounds in which a sample is drawn.
 */
const MOST_CHANNELS = 500;

/** Scans really request the playlist's streams, never more at once than its account allows. */
export function channelScanRoutes(freeConnections: FreeConnections, lists: SharedLists) {
  /** Only the list that was asked for last is kept, because one can be large. */
  let kept: { key: string; at: number; channels: Channel[] } | undefined;
  async function open(context: Context<SignedIn>) {
    const { household } = context.var;
    const playlist = findPlaylist(household, context.req.param('id'));
    // The provider's key is part of it, so the same playlist with another provider key is read
    // anew.
    const key = playlist.id + providerKey(playlist);
    // The time is taken before the list is read, so a slow read counts towards its age. A failed
    // read leaves the kept list as it was.
    const list =
      kept?.key === key && isYoungerThan(LIST_KEPT_MS, kept.at)
        ? kept
        : { key, at: Date.now(), channels: await readChannels(playlist, lists) };
    kept = list;
    // The records are handed out as a function, so that a handler can read them when its turn has
    // come and not when the request arrived.
    return { playlist, channels: list.channels, readRecords: () => new ScanRecords(household, playlist.id) };
  }

  const queues = new Map<string, Promise<unknown>>();
  /** The scans and probes of one playlist take turns, so that together they keep to its connection limit. */
  function inTurn<Result>({ id }: Playlist, work: () => Promise<Result>) {
    // Passing the work for both outcomes lets it run after a predecessor that failed too. That
    // error goes to the predecessor's own caller.
    const result = (queues.get(id) ?? Promise.resolve()).then(work, work);
    // Set before anything is awaited, so the next caller lines up behind this work and not beside
    // it.
    queues.set(id, result);
    return result;
  }
  /** The playlist may have been deleted during a long scan. */
  const save = (context: Context<SignedIn>, playlist: Playlist, records: ScanRecords) =>
    findPlaylist(context.var.household, playlist.id) && records.save();

  return routes()
    .get('/playlists/:id/channels/categories', async (context) => {
      const { channels, readRecords } = await open(context);
      const records = readRecords();
      const categories = Array.from(groupsOf(channels), ([name, members]) => {
        const scanned = records.measured(members).length > 0;
        const { up, slow, down } = records.count(members);
        // A category without results gets no counts at all, since zeros would read as measured.
        return { name, count: members.length, scanned, ...(scanned && { up, slow, down }) };
      });
      // Unmeasured channels are filtered out first, so the total here is the number of results,
      // not of channels.
      const globalSummary = records.count(records.measured(channels));
      const sampleScanned = !!records.lastRun('sample');
      return answer(context, {
        categories,
        totalChannels: channels.length,
        sampleScanned,
        globalScanned: globalSummary.total > 0,
        globalSummary,
      });
    })
    .get('/playlists/:id/channels/health/history', (context) => {
      const { household } = context.var;
      const { id } = findPlaylist(household, context.req.param('id'));
      // Missing, zero or unreadable days become 7.
      return answer(context, new ScanRecords(household, id).history(Number(queryOf(context).days) || 7));
    })
    .get('/playlists/:id/channels/health', async (context) => {
      const { playlist, channels, readRecords } = await open(context);
      const { mode, category, samplePerCategory, forceRefresh } = queryOf(context);
      // Reports what is known of the whole list without probing, so it needs no turn and is
      // answered even while a scan runs.
      if (mode === 'all') {
        const records = readRecords();
        return answer(context, describeScan(records.measured(channels), records, records.newestRun, true));
      }
      const groups = groupsOf(channels);
      /** A viewer who leaves gets their connection back. */
      const { signal } = context.req.raw;
      // Each category has its own last run, and with it its own cool-down. Samples share one,
      // whatever their size: a sample of 5 after a sample of 1 may be answered from that run.
      const scan = category === undefined ? 'sample' : `category:${category}`;
      const chosen = (
        category === undefined
          ? sampleOf(groups, Number(samplePerCategory) || 5)
          : (groups.get(category) ?? [])
      ).slice(0, MOST_CHANNELS);
      return inTurn(playlist, async () => {
        const records = readRecords();
        // A scan that has never run counts as run at time 0, too old for both limits.
        const lastAt = records.lastRun(scan)?.at ?? 0;
        const fromCache = forceRefresh !== 'true' && isYoungerThan(RUN_KEPT_MS, lastAt);
        if (!fromCache) {
          // A run 4 s ago leaves 15 - 4 = 11 s; parts of a second are rounded up.
          if (isYoungerThan(COOLDOWN_MS, lastAt))
            throw new Refused(429, 'Scan too frequent', {
              errors: [`cooldownRemaining: ${Math.ceil((lastAt + COOLDOWN_MS - Date.now()) / 1000)}s`],
            });
          const free = await freeConnections.need(playlist, chosen[0]);
          const startedAt = performance.now();
          await probeAll(records.oldestFirst(chosen), records, {
            connections: Math.min(free, MOST_CONNECTIONS),
            connect: () => freeConnections.take(playlist),
            signal,
            isLineFull: async () => {
              freeConnections.noteProbe(playlist);
              return (await freeConnections.count(playlist, chosen[0])) < 1;
            },
          });
          // Somebody has begun to watch before the first result.
          if (chosen.length > 0 && records.measured(chosen).length === 0) throw busy();
          // A scan that its viewer left is not noted as a run, so it causes neither a cool-down
          // nor a snapshot. The probes it finished are still saved below.
          if (!signal.aborted) records.addRun(scan, performance.now() - startedAt, groups);
          await save(context, playlist, records);
        }
        return answer(
          context,
          describeScan(records.measured(chosen), records, records.lastRun(scan), fromCache),
        );
      });
    })
    .get('/playlists/:id/channels/search', async (context) => {
      const query = queryOf(context).q?.trim().toLowerCase() ?? '';
      if (query.length < 2) missing('q');
      const { channels, readRecords } = await open(context);
      const records = readRecords();
      // The limit falls back to 20 if it is missing, zero or no number.
      const hits = channels
        .filter(({ name }) => name.toLowerCase().includes(query))
        .slice(0, Number(queryOf(context).limit) || 20);
      return answer(context, {
        results: hits.map((channel) => ({ ...records.probeOf(channel), ...describeChannel(channel) })),
      });
    })
    .get('/playlists/:id/channels/:index/health', async (context) => {
      const { playlist, channels, readRecords } = await open(context);
      // Compared as text, so "07" does not find channel 7.
      const channel = channels.find(({ index }) => String(index) === context.req.param('index'));
      if (!channel) throw new Refused(404, 'No such channel', { code: 'CHANNEL_NOT_FOUND' });
      return inTurn(playlist, async () => {
        await freeConnections.need(playlist, channel);
        // The connection can be lost between the check and this call, hence the second test.
        const reader = freeConnections.take(playlist);
        if (!reader) throw busy();
        const { signal } = context.req.raw;
        // Either signal ends the probe, but they are told apart afterwards: a player's claim is
        // answered as busy, while a viewer's leaving just keeps the cut result out of the records.
        const ends = AbortSignal.any([signal, reader.signal]);
        const { probe, streamAnalysis } = await probeDeeply(channel, ends).finally(reader.leave);
        if (reader.signal.aborted) throw busy();
        const records = readRecords();
        if (!signal.aborted) records.setProbe(channel, probe);
        await save(context, playlist, records);
        // The size found in the stream wins over the one that the channel list gives.
        const resolution = streamAnalysis?.videoResolutionLabel ?? channel.resolution;
        return answer(context, { ...describeChannel(channel), ...probe, resolution, streamAnalysis });
      });
    });
}

/**
 * Starts one worker per connection. The workers draw from a shared iterator, so no list entry is
 * probed twice, and a slow channel holds up one worker while the others go on.
 */
async function probeAll(
  channels: readonly Channel[],
  records: ScanRecords,
  {
    connections,
    connect,
    signal,
    isLineFull,
  }: {
    connections: number;
    connect: () => ReturnType<FreeConnections['take']>;
    signal: AbortSignal;
    isLineFull: () => Promise<boolean>;
  },
) {
  // Also serves as the stop sign for the workers: setting it to 0 ends the scan for all of them.
  let deadline = Date.now() + SCAN_BUDGET_MS;
  // An array's iterator is not closed when a loop over it is left, so the other workers can go on
  // when one returns.
  const waiting = channels.values();
  // Returns nothing when the channel was not judged. The time is checked before a probe begins, so
  // one that has begun may end after the deadline. A 403 leads to the question whether the line is
  // full; a 404 or a 500 is taken as the channel's own result.
  const probe = async (channel: Channel, interruption: AbortSignal) => {
    if (Date.now() >= deadline) return undefined;
    const result = await probeStream(channel, AbortSignal.any([signal, interruption]));
    // When somebody has begun to watch, the refusal says nothing about the channel, and the scan ends.
    if (!interruption.aborted && (!isRefused(result) || !(await isLineFull()))) return result;
    deadline = 0;
    return undefined;
  };
  await Promise.all(
    Array.from({ length: connections }, async () => {
      const reader = connect();
      if (!reader) return;
      try {
        for (const channel of waiting) {
          const result = await probe(channel, reader.signal);
          // The cut request would look like a failure of the channel, so its result is dropped.
          if (signal.aborted) return;
          if (result) records.setProbe(channel, result);
        }
      } finally {
        // Gives the connection back on each way out, also when a probe throws.
        reader.leave();
      }
    }),
  );
}

/** A missing channel is no refusal. */
const isRefused = ({ status, statusCode = 0 }: Probe) =>
  status === 'down' && statusCode >= 400 && statusCode < 500 && statusCode !== 404;

/**
 * Keeps the categories in the order of their first channel. The push returns the new length, which
 * is at least 1, so the new list is made just for a group not seen before.
 */
function groupsOf(channels: readonly Channel[]) {
  const groups = new Map<string, Channel[]>();
  for (const channel of channels)
    if (!groups.get(channel.group)?.push(channel)) groups.set(channel.group, [channel]);
  return groups;
}

/**
 * Takes one channel of every category before a second of any, so that a scan that is
 * cut short still covers all.
 */
const sampleOf = (groups: ReadonlyMap<string, Channel[]>, perCategory: number) =>
  Array.from({ length: Math.min(perCategory, MOST_CHANNELS) }, (_, round) =>
    [...groups.values()].flatMap((channels) => channels[round] ?? []),
  ).flat();

/** The address and the headers can hold a login. */
const describeChannel = ({ address: _, headers: _headers, ...channel }: Channel) => ({ ...channel, url: '' });

/** Tells only of channels that have been measured: the others are not bad. */
function describeScan(
  channels: readonly Channel[],
  records: ScanRecords,
  run: { at: number; durationMs: number } | undefined,
  fromCache: boolean,
) {
  const resolutionCounts: Record<string, number> = {};
  for (const { resolution } of channels)
    if (resolution) resolutionCounts[resolution] = (resolutionCounts[resolution] ?? 0) + 1;
  // Without a run the duration is 0 and the time is now. In the results, the probe overrides the
  // defaults and the channel's own fields override both.
  return {
    ...records.count(channels),
    durationMs: run?.durationMs ?? 0,
    scannedAt: new Date(run?.at ?? Date.now()).toISOString(),
    fromCache,
    groups: [...groupsOf(channels).keys()],
    resolutionCounts,
    results: channels.map((channel) => ({
      status: 'unknown' as const,
      responseTime: 0,
      ...records.probeOf(channel),
      ...describeChannel(channel),
    })),
  };
}
