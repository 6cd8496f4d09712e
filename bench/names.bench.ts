/*
 * Times the functions that read the names of films and channels, each over the same 100,000
 * made-up names as its yardstick, plain lower-casing. The names are built beforehand, so making
 * them is not part of any time. The measurements are awaited one by one and do not overlap.
 */
import { cleanChannelName } from '#text/channels/listed_name.ts';
import { parseChannelName } from '#text/channels/match_key.ts';
import { readChannelName } from '#text/channels/provider_name.ts';
import { isSeparatorName } from '#text/channels/separator_names.ts';
import { titleMatchKey } from '#text/title_keys.ts';
import { groupingKey, readTitleName } from '#text/title_names.ts';
import { report, timed } from './report.ts';

const NAMES = 100_000;
const TIMES = 5;

/**
 * The star is where `namesFrom` puts the title.
 */
const filmForms = ['|FR| * (1994) [4K]', 'FR - * FHD', '* (2003)', '* MULTI 1080p', 'EN: * (VOSTFR) HDR'];
const channelForms = ['|FR| * FHD', 'UK: * HD (Backup)', '* ᴴᴰ', '* 4K', 'VIP: * FHD+'];
const words = ['Éclipse', 'du', 'Nord', 'Harbour', 'and', 'Stone', 'Arcadia', 'Sport'];
const namesFrom = (forms: readonly string[]) =>
  Array.from({ length: NAMES }, (_, i) => {
    // The shift changes the mix of words after every eight names. For 9 the indices are 2, 4 and
    // 0, so the film form at index 4 becomes `EN: Nord and Éclipse 9 (VOSTFR) HDR`.
    const title = [1, 3, 7].map((step) => words[(i * step + (i >> 3)) % words.length]).join(' ');
    return forms[i % forms.length]!.replace('*', `${title} ${i % 997}`);
  });

/**
 * Without a `goal` the report gets no such field at all.
 */
async function measure(
  what: string,
  names: readonly string[],
  read: (name: string) => unknown,
  goal?: string,
) {
  const run = (work: (name: string) => unknown) => timed(TIMES, () => names.forEach(work));
  report({
    what: `${what}, ${NAMES.toLocaleString('en')} names`,
    value: await run(read),
    unit: 'ms',
    yardstick: { what: 'lower-casing them', value: await run((name) => name.toLowerCase()) },
    ...(goal && { goal }),
  });
}

const films = namesFrom(filmForms);
const channels = namesFrom(channelForms);
await measure(
  'Films read for the catalogue',
  films,
  (name) => groupingKey(readTitleName(name)),
  'at most 1000 ms',
);
await measure(
  'Channels read for the catalogue',
  channels,
  (name) => [isSeparatorName(name), readChannelName(name), cleanChannelName(name)],
  'at most 1000 ms',
);
await measure('Title keys', films, titleMatchKey);
await measure('Channel names parsed', channels, parseChannelName, 'at most 500 ms');
