import { ChangeNotifier } from '#core/change_notifier.ts';
import { KeptValue } from '#core/kept_value.ts';
import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { WantedFile } from '#core/titles.ts';
import { Turns } from '#core/turns.ts';
import { isCompleted } from '#features/library';
import type { NetworkLink, StreamAccount, TransferReport } from '#platform/contract.ts';
import type { Box, Platform } from '#platform/platform.ts';
import { probeStream } from '#provider/streams/stream_status.ts';
import { providerUserAgents } from '#text/provider_agents.ts';
import { isDownloadOf, type WantedDownload, wantedByRequest } from '../rules/wanted_download.ts';
import {
  type DownloadEntry,
  type DownloadPlace,
  type DownloadRequest,
  expiryFrom,
  fileNameFor,
  filePathOf,
  isUnderWay,
  type OfflinePlaybackTarget,
} from './download_entry.ts';
import { DownloadRecords } from './download_records.ts';
import { timeElsewhere } from './time_elsewhere.ts';

/** How much one profile may download. */
export const downloadQuotaBytes = 8 * 2 ** 30;
const WIFI_ONLY = 'downloads.wifiOnly';
/**
 * How often a running download's record is written. The partial file, not the
 * record, decides where it resumes.
 */
const SAVE_EVERY_MS = 5000;
const log = createLog('DownloadStore');

export interface DownloadServiceOptions {
  platform: Pick<Platform, 'transfers' | 'files' | 'preferences' | 'device' | 'http' | 'secrets'>;
  /** Resolves with null when the cache box could not be opened. */
  openBox(): Promise<Box | null>;
  profileId(): string | null;
  userId(): string | null;
  playlistId(): string | null;
  /** Where the active playlist comes from; empty when there is none. */
  playlistAddress(): string;
  userAgent(address: string): string;
  accountOf(playlistId: string): StreamAccount;
  /** Where the playlist has the download's title now. Null while nobody can tell. */
  placeOf(entry: DownloadEntry): Promise<DownloadPlace | null>;
  /** The address under which the provider serves the file. Null when there is none. Never rejects. */
  addressOf(stream: WantedFile): Promise<string | null>;
  /** The same without asking the provider, who may then refuse it. */
  probableAddressOf(stream: WantedFile): Promise<string | null>;
}

export type EnqueueError = 'blockedQuota' | 'badAddress' | 'diskFull' | 'unavailable';
export type EnqueueResult = { entry: DownloadEntry } | { error: EnqueueError };

/** Owns the downloads of all profiles; the host moves the bytes. Until `init` has succeeded, it has none. */
export class DownloadStore extends ChangeNotifier {
  readonly #options: DownloadServiceOptions;
  readonly #platform: DownloadServiceOptions['platform'];
  readonly #turns = new Turns();
  #records: DownloadRecords | null = null;
  #starting: Promise<void> | null = null;
  #stopListening: (() => void)[] = [];
  /** Newest first. */
  #entries: readonly DownloadEntry[] = [];
  readonly #ofUser = new KeptValue<readonly DownloadEntry[]>();
  /** Their records may still be on their way out of the box. */
  readonly #removed = new Set<string>();
  #isMetered = false;
  #savedAt = 0;
  /** Those whose address has been checked since it was refused. */
  readonly #checked = new Set<string>();
  #purges = 0;

  constructor(options: DownloadServiceOptions) {
    super();
    this.#options = options;
    this.#platform = options.platform;
  }

  get isStarted() {
    return this.#records !== null;
  }

  get wifiOnly() {
    return this.#platform.preferences.getFlag(WIFI_ONLY) ?? false;
  }

  /** Never rejects. After a failure, downloads stay unavailable for this run. */
  init() {
    this.#starting ??= this.#start().catch((error) => log('init() FAILED:', toFailure(error)));
    return this.#starting;
  }

  /**
   * Removes expired downloads, stops transfers without an entry and restarts those that the host has lost.
   */
  async maintainDownloads() {
    if (!this.#records) return;
    await Promise.all([this.#removeExpired(), this.#syncTransfers()]);
  }

  async setWifiOnly(wifiOnly: boolean) {
    if (wifiOnly === this.wifiOnly) return;
    const saved = this.#platform.preferences.set(WIFI_ONLY, wifiOnly);
    this.notifyListeners();
    await saved.catch((error) => log('persist wifiOnly failed:', error));
    await this.#syncTransfers();
  }

  /** Newest first. Returns the same list until something changes, so it can be used as a selector. */
  downloadEntriesForUser() {
    const [profileId, userId] = [this.#options.profileId(), this.#options.userId()];
    return this.#ofUser.get([this.#entries, profileId, userId], () =>
      // The main profile may have the user's id, so that id alone does not make a download everybody's.
      this.#entries.filter(
        ({ owner, isShared }) => owner === (profileId ?? userId) || (isShared && owner === userId),
      ),
    );
  }

  /** Stream ids repeat between playlists, so only downloads from the active playlist match. */
  findDownloadEntry(wanted: WantedDownload) {
    return this.#find(wanted, this.#options.playlistId());
  }

  isOfActivePlaylist({ playlistId }: DownloadEntry) {
    return playlistId === this.#options.playlistId();
  }

  isDownloadCompleted(wanted: WantedDownload) {
    return this.findDownloadEntry(wanted)?.status === 'completed';
  }

  get hasCompletedDownloads() {
    return this.downloadEntriesForUser().some(({ status }) => status === 'completed');
  }

  /** Call this when the profile or the playlist has changed, so that buttons and badges look again. */
  refreshCompletedSet() {
    this.notifyListeners();
  }

  usedDownloadBytes() {
    return sizeOf(this.downloadEntriesForUser());
  }

  /** The downloaded copy of a film or episode of the active playlist, if there is one. Never rejects. */
  resolveOfflinePlayback(wanted: WantedDownload) {
    return this.offlineTargetOf(this.findDownloadEntry(wanted));
  }

  /** The same for a download from any playlist. An entry whose file has disappeared is removed. */
  async offlineTargetOf(entry: DownloadEntry | undefined): Promise<OfflinePlaybackTarget | null> {
    if (!this.#records || entry?.status !== 'completed') return null;
    const hasFile = await this.#records.hasFile(entry).catch((error) => log('file probe failed:', error));
    if (hasFile === false) void this.removeDownloadEntry(entry.id);
    return hasFile === true ? { filePath: filePathOf(entry), entry } : null;
  }

  async saveOfflinePosition(entryId: string, seconds: number, durationSeconds = 0) {
    if (this.entry(entryId)?.status !== 'completed') return;
    const isWatched = isCompleted({ positionMs: seconds * 1000, durationMs: durationSeconds * 1000 });
    await this.#update(entryId, { lastPositionSeconds: isWatched ? null : Math.round(seconds) });
  }

  entry(entryId: string) {
    return this.#entries.find(({ id }) => id === entryId);
  }

  enqueueDownload(request: DownloadRequest, playlistId = this.#options.playlistId() ?? '') {
    // A second tap waits for the first, and then finds its entry.
    return this.#turns.take(`enqueue ${request.contentId}`, () => this.#enqueue(request, playlistId));
  }

  /**
   * The address may have expired, and some providers refuse certain players, so a failed download tries again
   * with a new address and as another player.
   */
  async retryDownload(entryId: string) {
    const entry = this.entry(entryId);
    if (!entry) return;
    if (entry.status === 'failed') {
      const renewed = await this.#renewed(entry, { checks: true });
      const others = providerUserAgents.filter((agent) => agent !== entry.userAgent);
      const userAgent = others[Math.floor(Math.random() * others.length)]!;
      await this.#update(entryId, { ...renewed, status: 'queued', error: null, userAgent });
    }
    await this.#syncTransfers();
  }

  /** Never rejects: files that cannot be deleted now are orphans, which the next start removes. */
  async removeDownloadEntry(entryId: string) {
    const entry = this.entry(entryId);
    if (!entry) return;
    this.#removed.add(entryId);
    this.#setEntries(this.#entries.filter((other) => other !== entry));
    await this.#platform.transfers.stop(entryId).catch((error) => log('cancel failed:', error));
    await this.#records?.delete(entry).catch(ignoreExpectedFailure);
  }

  /** Also ends the transfers of a profile that has been deleted, which nobody could see any more. */
  async removeDownloadsOf(profileId: string) {
    await this.init();
    const own = this.#entries.filter(({ owner, isShared }) => owner === profileId && !isShared);
    await Promise.all(own.map(({ id }) => this.removeDownloadEntry(id)));
  }

  /** Called when the viewer clears their history. */
  async forgetPositions() {
    await this.#starting;
    const played = this.downloadEntriesForUser().filter((entry) => entry.lastPositionSeconds !== null);
    await Promise.all(played.map(({ id }) => this.#update(id, { lastPositionSeconds: null })));
  }

  /** Deletes the downloads of every owner, running ones included, and returns how many there were. */
  async purgeAll() {
    this.#purges++;
    await this.init();
    const entries = this.#entries;
    await Promise.all(entries.map(({ id }) => this.removeDownloadEntry(id)));
    log(`purgeAll: ${entries.length} entries wiped`);
    return entries.length;
  }

  override dispose() {
    for (const stop of this.#stopListening) stop();
    super.dispose();
  }

  async #start() {
    const { files, device, transfers, secrets } = this.#platform;
    const box = await this.#options.openBox();
    if (!box) return log('The cache box is not open, so downloads are disabled for this session.');
    const records = new DownloadRecords(box, files);
    const incomplete = await secrets.areLocked();
    const [entries, links] = await Promise.all([
      records.open({ incomplete }),
      device.networkLinks().catch(() => []),
    ]);
    if (this.isDisposed) return;
    this.#records = records;
    this.#isMetered = isMetered(links);
    this.#setEntries(entries);
    this.#stopListening = [
      transfers.onReport((report) => this.#handleReport(report)),
      transfers.onHostRestart(() => void this.#syncTransfers()),
      device.onNetworkChange((changed) => {
        this.#isMetered = isMetered(changed);
        void this.#syncTransfers();
      }),
    ];
    await this.maintainDownloads();
  }

  /**
   * This machine's clock can be wrong, so another machine has to agree. Until one
   * answers, expired films stay.
   */
  async #removeExpired() {
    const expiredAt = (time: number) =>
      this.#entries.filter(({ expiresAt }) => expiresAt !== null && expiresAt < time);
    if (expiredAt(Date.now()).length === 0) return;
    const addresses = [this.#options.playlistAddress(), ...this.#entries.map(({ streamUrl }) => streamUrl)];
    const time = await timeElsewhere(this.#platform.http, addresses);
    const expired = time === null ? [] : expiredAt(Math.min(time, Date.now()));
    await Promise.all(expired.map(({ id }) => this.removeDownloadEntry(id)));
    if (expired.length > 0) log(`cleaned ${expired.length} expired entries`);
  }

  async #enqueue(request: DownloadRequest, playlistId: string): Promise<EnqueueResult> {
    const owner = this.#owner;
    const purges = this.#purges;
    if (!this.#records || !owner) return { error: 'unavailable' };
    if (!/^https?:/i.test(request.streamUrl) || !URL.canParse(request.streamUrl))
      return { error: 'badAddress' };
    const existing = this.#find(wantedByRequest(request), playlistId);
    if (existing && existing.status !== 'failed') return { entry: existing };
    if (existing) await this.removeDownloadEntry(existing.id);

    const userAgent = this.#options.userAgent(request.streamUrl);
    const account = this.#options.accountOf(playlistId);
    // It would take a connection that another device may be watching over. The transfer itself learns as much.
    const hasLimit = Number.isFinite(account.connections ?? 1);
    const probe = hasLimit
      ? null
      : await probeStream(this.#platform.http, request.streamUrl, {
          headers: { 'User-Agent': userAgent },
          checkBody: true,
          account,
        });
    // The viewer may have signed out or handed over to another profile during the probe.
    if (purges !== this.#purges || owner !== this.#owner) return { error: 'unavailable' };
    const isUsable = probe !== null && probe.status !== 204 && probe.status < 400;
    const isRefused = probe !== null && !isUsable;
    const found = isRefused ? await this.#otherAddressOf(request) : null;
    const totalBytes = isUsable ? probe.totalBytes : null;
    const takenBytes = sizeOf(this.downloadEntriesForUser(), { isWhole: true });
    if (takenBytes + (totalBytes ?? 0) > downloadQuotaBytes) return { error: 'blockedQuota' };

    const id = crypto.randomUUID();
    const entry: DownloadEntry = {
      ...request,
      id,
      owner,
      isShared: this.#options.profileId() === null,
      playlistId,
      streamUrl: found ?? request.streamUrl,
      status: isRefused && !found ? 'failed' : 'queued',
      error: isRefused && !found ? 'refused' : null,
      fileName: fileNameFor(id, request.containerExtension),
      receivedBytes: 0,
      totalBytes,
      userAgent,
      createdAt: Date.now(),
      expiresAt: null,
      lastPositionSeconds: null,
    };
    this.#setEntries([entry, ...this.#entries]);
    const failure = await this.#records.save(entry);
    if (failure) {
      // Without a record it would soon be taken for a download that another window has removed.
      await this.removeDownloadEntry(id);
      return { error: failure.code === 'disk-full' ? 'diskFull' : 'unavailable' };
    }
    await this.#syncTransfers();
    return { entry: this.entry(id) ?? entry };
  }

  get #owner() {
    return this.#options.profileId() ?? this.#options.userId();
  }

  /** Of several copies, the one with the wanted id is meant, else a finished one. */
  #find(wanted: WantedDownload, playlistId: string | null) {
    const found = this.downloadEntriesForUser().filter(
      (entry) =>
        (!playlistId || !entry.playlistId || entry.playlistId === playlistId) && isDownloadOf(entry, wanted),
    );
    const finished = found.filter(({ status }) => status === 'completed');
    return (
      [...finished, ...found].find(({ contentId }) => wanted.ids.includes(contentId)) ??
      finished[0] ??
      found[0]
    );
  }

  /** Makes the host run exactly the transfers that the entries and the Wi-Fi rule ask for. Never rejects. */
  #syncTransfers() {
    const { transfers } = this.#platform;
    const sync = async () => {
      if (!this.#records) return;
      const known = await transfers.list();
      await this.#readAgain(this.#records);
      const zombies = known.filter(
        (id) => !this.#entries.some((entry) => entry.id === id && isUnderWay(entry)),
      );
      await Promise.all(zombies.map((id) => transfers.stop(id)));
      if (zombies.length > 0) log(`purgeZombieTasks: ${zombies.length} zombie task(s) canceled`);
      const isHeldBack = this.wifiOnly && this.#isMetered;
      // Oldest first, and all in one go, so that no entry can be removed between
      // being read and being started.
      const waiting = this.#entries.filter(isUnderWay).reverse();
      await Promise.all(
        waiting.map((entry) => (isHeldBack ? this.#pause(entry) : this.#resume(entry, known))),
      );
    };
    return this.#turns
      .take('sync', sync)
      .catch((error) => log('syncing transfers failed:', toFailure(error)));
  }

  /** Another window may have started or removed downloads. */
  async #readAgain(stored: DownloadRecords) {
    const before = this.#entries;
    const records = await stored.records();
    const isNewHere = (entry: DownloadEntry) => !before.includes(entry);
    const read = records.map((record) => {
      const own = this.entry(record.id);
      // What changed here meanwhile is newer, and so is the progress, which is not saved each time.
      return own && (isNewHere(own) || own.status === record.status) ? own : record;
    });
    const added = this.#entries.filter(
      (entry) => isNewHere(entry) && !records.some(({ id }) => id === entry.id),
    );
    this.#setEntries([...added, ...read].filter(({ id }) => !this.#removed.has(id)));
  }

  async #pause({ id }: DownloadEntry) {
    await this.#platform.transfers.stop(id);
    const entry = this.entry(id);
    if (entry && isUnderWay(entry)) await this.#update(id, { status: 'paused' });
  }

  async #resume(entry: DownloadEntry, known: readonly string[]) {
    const { id, status, userAgent, fileName, playlistId } = entry;
    if (known.includes(id)) return;
    const renewed = await this.#renewed(entry, { checks: false });
    const streamUrl = renewed?.streamUrl ?? entry.streamUrl;
    // It may have been removed meanwhile.
    if (!this.entry(id)) return;
    const started = this.#platform.transfers.start({
      id,
      address: streamUrl,
      userAgent,
      fileName,
      // What was let in is finished, so only a file that is larger by itself fails.
      mostBytes: downloadQuotaBytes,
      account: playlistId ? this.#options.accountOf(playlistId) : undefined,
    });
    const isChanged = renewed !== null || status !== 'queued';
    await Promise.all([started, isChanged && this.#update(id, { ...renewed, status: 'queued' })]);
  }

  /** Nobody has checked the address of a download before, and the provider may serve the file under another ending. */
  async #otherAddressOf({ stream, streamUrl }: DownloadRequest) {
    const found = stream && (await this.#options.addressOf(stream));
    return found && found !== streamUrl ? found : null;
  }

  /**
   * The title's number and address today: the provider may have given the old ones to another title. Null if the known
   * ones count. With `checks`, the provider is asked for the address.
   */
  async #renewed(entry: DownloadEntry, { checks }: { checks: boolean }) {
    const { placeOf, addressOf, probableAddressOf } = this.#options;
    const place = await placeOf(entry).catch(ignoreExpectedFailure);
    const isMoved = place?.stream.item.id !== entry.stream?.item.id;
    if (!place || !(isMoved || checks)) return null;
    const streamUrl = await (checks ? addressOf : probableAddressOf)(place.stream);
    return streamUrl && (isMoved || streamUrl !== entry.streamUrl) ? { ...place, streamUrl } : null;
  }

  async #handleReport({ id, status, receivedBytes, totalBytes, error }: TransferReport) {
    const entry = this.entry(id);
    // Another window has started it.
    if (!entry) return void this.#syncTransfers();
    if (entry.status === 'completed') return;
    if (error === 'refused' && !this.#checked.has(id)) {
      this.#checked.add(id);
      const renewed = await this.#renewed(entry, { checks: true });
      if (renewed) {
        await this.#update(id, { ...renewed, status: 'queued' });
        return void this.#syncTransfers();
      }
    }
    const expiresAt = status === 'completed' ? expiryFrom(Date.now()) : null;
    const change = { status, receivedBytes, totalBytes: totalBytes ?? entry.totalBytes, error, expiresAt };
    await this.#update(id, change, status !== entry.status || Date.now() - this.#savedAt >= SAVE_EVERY_MS);
  }

  async #update(entryId: string, change: Partial<DownloadEntry>, isSaved = true) {
    this.#setEntries(this.#entries.map((entry) => (entry.id === entryId ? { ...entry, ...change } : entry)));
    const entry = this.entry(entryId);
    if (!entry || !isSaved) return;
    this.#savedAt = Date.now();
    await this.#records?.save(entry);
  }

  #setEntries(entries: readonly DownloadEntry[]) {
    this.#entries = entries.toSorted((a, b) => b.createdAt - a.createdAt);
    this.notifyListeners();
  }
}

/** The space that downloads take now, or with `isWhole` once those under way have arrived, as far as their size is known. */
const sizeOf = (entries: readonly DownloadEntry[], { isWhole = false } = {}) =>
  entries.reduce((sum, entry) => {
    const { totalBytes, receivedBytes } = entry;
    if (entry.status === 'completed') return sum + (totalBytes ?? 0);
    return sum + Math.max(receivedBytes, isWhole && isUnderWay(entry) ? (totalBytes ?? 0) : 0);
  }, 0);

const isMetered = (links: readonly NetworkLink[]) =>
  links.length > 0 && !links.includes('wifi') && !links.includes('ethernet');
