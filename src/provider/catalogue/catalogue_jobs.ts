import type { Row } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { type ChannelIndexInput, keyChannels } from '#text/channels/channel_index.ts';
import { readChannelName } from '#text/channels/provider_name.ts';
import { isPlaceholderChannel } from '#text/channels/separator_names.ts';
import { packFormerNames } from '#text/channels/stored_key.ts';
import { readLanguages } from '#text/language_rank.ts';
import { indexKeysOf, listedNameKeys, titleLookupKey } from '#text/title_keys.ts';
import { decodeCatalogueAnswer } from './backend_lists.ts';
import { groupRows } from './group_rows.ts';
import { parsePlatformCatalogue } from './platform_catalogue.ts';
import type { LiveChannel } from './records.ts';

export async function keyTitles(titles: readonly string[]) {
  return indexKeysOf(titles);
}

export async function readTitleLanguages(names: readonly string[]) {
  return readLanguages(names);
}

export async function keyListedNames(names: readonly string[]) {
  return names.map(listedNameKeys);
}

/** Groups rows that the page already has. Jobs that fetch or read rows should group them themselves. */
export async function* groupCatalogueRows({ kind, rows }: { kind: CatalogueKind; rows: readonly Row[] }) {
  yield groupRows(kind, rows);
}

/** Yields the items of a backend response. Returns false when it holds no list. */
export async function* decodeBackendList({
  kind,
  bytes,
  limit,
}: {
  kind: CatalogueKind;
  bytes: Uint8Array;
  limit: number | null;
}) {
  const items = decodeCatalogueAnswer(kind, new TextDecoder().decode(bytes));
  if (!items) return false;
  const shown =
    kind === 'channel'
      ? (items as LiveChannel[]).filter((channel) => !isPlaceholderChannel(channel)).map(withPlainName)
      : items;
  yield limit === null ? shown : shown.slice(0, limit);
  return true;
}

/** The backend names a channel as the provider names its best stream. */
function withPlainName(channel: LiveChannel): LiveChannel {
  const { name } = readChannelName(channel.name);
  return name === channel.name
    ? channel
    : { ...channel, name, formerNames: packFormerNames(name, [channel.name]) };
}

export async function titleLookupKeys(titles: readonly string[]) {
  return titles.map(titleLookupKey);
}

export async function decodePlatformCatalogue(bytes: Uint8Array) {
  return parsePlatformCatalogue(new TextDecoder().decode(bytes));
}

export async function keyChannelNames(inputs: readonly ChannelIndexInput[]) {
  return keyChannels(inputs);
}
