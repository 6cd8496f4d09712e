/*
 * Runs ListGuides against a small HTTP server on this machine that plays the provider, and checks
 * both what it answers and which requests it makes. openPlaylist sets up the server, a household
 * and a file in memory for one test; the server calls that test's own answer function, which
 * shares variables such as `asked` or `status` with the steps below it. Changing such a variable
 * and moving the faked clock is how a test brings about a later hour or a failing server. In the
 * results, undefined means that nothing is known, and an empty entry that the channel has no
 * programmes.
 */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gzipSync } from 'node:zlib';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { Account } from '../../accounts/accounts.ts';
import { HOUR_MS, MINUTE_MS } from '../../durations.ts';
import { Records } from '../../records.ts';
import { MemoryStore } from '../../store.ts';
import { Household } from '../household.ts';
import type { Playlist } from '../playlists.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { ListGuides } from './list_guides.ts';

const byNumber = (id: number) => ({ id, key: '' });

interface Request {
  url: string;
  /** That of the server. */
  address: string;
  headers: IncomingHttpHeaders;
}
/**
 * What it returns is ignored, so an answer may leave the response open, which some tests need for
 * a guide that never ends.
 */
type Answer = (request: Request, response: ServerResponse) => unknown;

/** A playlist whose server answers with `answer`. An M3U list lies below "/list". */
async function openPlaylist(answer: Answer, account: Partial<Playlist> = { type: 'M3U' }) {
  // The address is taken from the Host header because the port is chosen only on listening. With
  // it, a list can name guides on the same server.
  const server = createServer(({ url = '', headers }, response) =>
    answer({ url, address: `http://${headers.host}`, headers }, response),
  );
  await once(server.listen(0, '127.0.0.1'), 'listening');
  // Closing does nothing, so what one ListGuides has stored can be opened by the next one. That is
  // how the tests restart the services.
  const file = Object.assign(new MemoryStore(), { close: async () => {} });
  const guides = new ListGuides(async () => file);
  // Some answers never end, and their connections would keep the server from closing, so they are
  // cut. Real timers and restored mocks keep a moved clock or a silent console from reaching the
  // next test.
  onTestFinished(() => {
    void guides.close();
    server.close().closeAllConnections();
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const url = account.type === 'M3U' ? `${address}/list` : address;
  const playlist = { id: 'home', url, ...account } as Playlist;
  // What the account keeps lies here, apart from `file`, where the guides go.
  const store = new MemoryStore();
  const household = new Household(new Records(store), { id: 'ada' } as Account);
  await household.put('playlists', [playlist]);
  const ask = (...ids: number[]) => guides.programmesOf(household, playlist, ids.map(byNumber));
  /** The titles of each channel. */
  const titles = async (...ids: number[]) => {
    const found = await ask(...ids);
    // A channel that is missing from the answer stays undefined, whereas one with an empty list of
    // programmes becomes '', as nothing is joined.
    return ids.map((id) =>
      found
        .get(id)
        ?.map(({ title }) => title)
        .join(),
    );
  };
  return { guides, household, playlist, store, file, ask, titles };
}

/** The entry of a channel. Its number is that of its stream. */
const entry = (id: number, name: string, facts = '') =>
  `#EXTINF:-1 ${facts},${name}\nhttp://tv.example/live/u/p/${id}.ts\n`;
const listOf = (guide: string, entries: readonly string[]) =>
  `#EXTM3U url-tvg="${guide}"\n${entries.join('')}`;

/**
 * The form that XMLTV has for times, in UTC: 2030-01-02T03:04:05.678Z becomes 20300102030405. It
 * follows the faked clock, and loses the milliseconds, so a time can lie up to a second early.
 */
const timeIn = (hours: number) =>
  new Date(Date.now() + hours * HOUR_MS).toISOString().replace(/\D/g, '').slice(0, 14);
/**
 * Without times of its own, a programme is on throughout the test, however far the clock is moved.
 * The words go into the XML as they are, so they must not need escaping.
 */
const programme = (channel: string, title: string, start = '20200101000000', stop = '20990101000000') =>
  `<programme start="${start}" stop="${stop}" channel="${channel}"><title>${title}</title></programme>`;

it('stops reading when the services end, and calls that no failure', async () => {
  const { guides, ask } = await openPlaylist(({ url, address }, response) => {
    if (url === '/list') response.end(listOf(`${address}/guide`, [entry(1, 'One')]));
    // The guide has just begun to arrive.
    else response.write('<tv>', () => guides.close());
  });
  // That a real fault does reach console.error is shown by the test that throws a TypeError, so
  // silence means something here.
  const reported = vi.spyOn(console, 'error');
  expect(await ask(1)).toEqual(new Map());
  expect(reported).not.toHaveBeenCalled();
});

it('keeps the programmes that it has while a web page, half a guide or an empty one comes', async () => {
  // The programmes last 480 hours, longer than the clock moves in this test. Otherwise "First"
  // could vanish because it ended, and not because a bad guide replaced it.
  const day = (title: string) => ['one', 'two'].map((id) => programme(id, title, timeIn(0), timeIn(480)));
  let guide = gzipSync(`<tv>${day('First').join('')}</tv>`);
  let requests = 0;
  const { titles } = await openPlaylist(({ url, address }, response) => {
    if (url === '/guide') requests++;
    const entries = ['one', 'two'].map((id, at) => entry(at + 1, id, `tvg-id="${id}"`));
    response.end(url === '/list' ? listOf(`${address}/guide`, entries) : guide);
  });
  // Only the date is faked. Requests and the waiting below still need timers that run by
  // themselves.
  vi.useFakeTimers({ toFake: ['Date'] });
  const reported = vi.spyOn(console, 'error');
  expect(await titles(1, 2)).toEqual(['First', 'First']);

  // Random hex digits shrink to about half, so the 19,998 of them take some 10,000 bytes when
  // packed. Without the last 3,000 bytes, the first channel still comes out whole, and the second,
  // behind the digits, is lost.
  const renewed = gzipSync(
    `<tv>${day('Second')[0]}${randomBytes(9999).toString('hex')}${day('Second')[1]}</tv>`,
  );
  for (const foreign of ['<!doctype html><html>Sign in</html>', '<tv></tv>']) {
    guide = Buffer.from(foreign);
    // After 13 hours the guide is older than the 12 of KEPT_MS, so the next question has it
    // fetched again.
    vi.setSystemTime(Date.now() + 13 * HOUR_MS);
    const before = requests;
    // The next reading begins only after this one.
    const readTwice = async () => {
      // The answer comes from the records while the guide is fetched, so one request does not show
      // that its result was dealt with. A second one does. Each attempt moves the clock by five
      // minutes, to get past the pause after a failure.
      await titles(1, 2);
      vi.setSystemTime(Date.now() + 5 * MINUTE_MS);
      expect(requests).toBeGreaterThan(before + 1);
    };
    await vi.waitFor(readTwice, { interval: 200, timeout: 20_000 });
    expect(await titles(1, 2)).toEqual(['First', 'First']);
  }
  guide = renewed.subarray(0, -3000);
  const readRenewed = async () => {
    vi.setSystemTime(Date.now() + 5 * MINUTE_MS);
    // The first channel has its new programmes, and the second, which the broken guide did not
    // reach, keeps its old ones.
    expect(await titles(1, 2)).toEqual(['Second', 'First']);
  };
  await vi.waitFor(readRenewed, { interval: 200, timeout: 20_000 });
  // None of this is a fault of the services.
  expect(reported).not.toHaveBeenCalled();
});

it('asks for the guide as the player that the list was given to', async () => {
  const { titles } = await openPlaylist(({ url, address, headers }, response) => {
    // Another address than that of the list.
    const guide = `${address.replace('127.0.0.1', 'localhost')}/guide`;
    // This holds for the list and for the guide alike: without the player's name either request
    // gets a 404, and no title would be found.
    if (!headers['user-agent']?.startsWith('VLC')) response.writeHead(404).end();
    else if (url === '/list') response.end(listOf(guide, [entry(1, 'One', 'tvg-id="one"')]));
    else response.end(`<tv>${programme('one', 'News')}</tv>`);
  });
  expect(await titles(1)).toEqual(['News']);
});

it('reads a guide that only an entry names, and moves the programmes by the hours that the list says', async () => {
  const now = Date.now();
  // Moved back by an hour, the first channel's programme runs from -0.5 to 1, so it has not ended.
  // One that had would be left out of the answer.
  const [start, stop] = [timeIn(0.5), timeIn(2)];
  const { ask } = await openPlaylist(({ url, address }, response) => {
    const entries = [
      entry(1, 'One', `tvg-url="${address}/guide" tvg-id="one"`),
      entry(2, 'Two', 'tvg-id="two" tvg-shift=2.5'),
    ];
    response.end(
      url === '/list'
        ? `#EXTM3U tvg-shift="-1"\n${entries.join('')}`
        : `<tv>${['one', 'two'].map((id) => programme(id, id, start, stop)).join('')}</tv>`,
    );
  });
  const found = await ask(1, 2);
  // Rounding to whole minutes hides the dropped milliseconds and the time that the test takes. The
  // first channel takes the shift of the list, 0.5 - 1 = -0.5; the second has its own, which
  // replaces that of the list: 0.5 + 2.5 = 3.
  const starts = [1, 2].map((id) => Math.round((Date.parse(found.get(id)![0]!.start) - now) / 60_000) / 60);
  expect(starts).toEqual([-0.5, 3]);
});

it('does not read the whole guide of a server that tells of single channels', async () => {
  const asked: string[] = [];
  const { ask } = await openPlaylist(
    ({ url }, response) => {
      const { searchParams, pathname } = new URL(url, 'http://server');
      asked.push(pathname);
      const rows = [1, 2, 3].map((id) => ({
        stream_id: id,
        name: `No ${id}`,
        epg_channel_id: id > 1 ? `${id}` : '',
      }));
      // Channel 1 has no guide id, so serverGuide samples only 2 and 3. The first of these has
      // nothing, and the second one's single programme is enough for "by channel".
      const programmes = searchParams.get('stream_id') === '3' ? [{ title: 'News' }] : [];
      const isList = searchParams.get('action') === 'get_live_streams';
      response.end(JSON.stringify(isList ? rows : { epg_listings: programmes }));
    },
    { type: 'XTREAM', username: 'ada', password: 'ada' },
  );
  expect(await ask(1)).toEqual(new Map([[1, []]]));
  expect(asked).not.toContain('/xmltv.php');
});

it('asks a guide server that is busy again after one minute, then after two, and nobody else', async () => {
  const asked: string[] = [];
  let isBusy = true;
  const { titles } = await openPlaylist(({ url, address }, response) => {
    asked.push(url);
    if (url === '/list') response.end(listOf(`${address}/guide`, [entry(1, 'One', 'tvg-id="one"')]));
    else if (isBusy) response.writeHead(503).end();
    else response.end(`<tv>${programme('one', 'News')}</tv>`);
  });
  vi.useFakeTimers({ toFake: ['Date'] });
  // `asked` is emptied before each question, so a result has only the requests of that step. It
  // would also show if the list were fetched again.
  const askAfter = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * MINUTE_MS);
    asked.length = 0;
    const [title] = await titles(1);
    return [asked.join(' '), title];
  };
  await askAfter(0);
  // The first refusal comes at minute 0. At 0.9 nobody asks; at 1.1 the guide is tried and refused
  // again. The pause is then two minutes: 1.5 later is too early, and 2.1 later is not.
  expect(await askAfter(0.9)).toEqual(['', undefined]);
  expect(await askAfter(0.2)).toEqual(['/guide', undefined]);
  expect(await askAfter(1.5)).toEqual(['', undefined]);
  isBusy = false;
  expect(await askAfter(0.6)).toEqual(['/guide', 'News']);
});

it('waits for the new guide when all programmes have run out, and says "none" only by a guide that holds', async () => {
  let status = 200;
  const { ask } = await openPlaylist(({ url, address }, response) => {
    const entries = ['one', 'two', 'none'].map((id, at) => entry(at + 1, id, `tvg-id="${id}"`));
    // Made anew for each request, so a guide that is fetched after 72 hours has programmes that
    // are on at that time.
    const programmes = [
      programme('one', 'News', timeIn(0), timeIn(2)),
      programme('two', 'News', timeIn(0), timeIn(30)),
    ];
    response.writeHead(status);
    response.end(url === '/list' ? listOf(`${address}/guide`, entries) : `<tv>${programmes.join('')}</tv>`);
  });
  vi.useFakeTimers({ toFake: ['Date'] });
  const counts = async (...ids: number[]) => {
    const found = await ask(...ids);
    return ids.map((id) => found.get(id)?.length);
  };
  expect(await counts(1, 2, 3)).toEqual([1, 1, 0]);
  vi.setSystemTime(Date.now() + 72 * HOUR_MS);
  expect(await counts(1, 2, 3)).toEqual([1, 1, 0]);
  status = 404;
  vi.setSystemTime(Date.now() + 13 * HOUR_MS);
  // After 13 hours the first channel's programme, two hours long, is over, and the second's,
  // thirty hours long, is not. The third was 0 before, but the guide that said so is now older
  // than 12 hours and cannot be renewed, so it becomes unknown.
  expect(await counts(1, 2, 3)).toEqual([undefined, 1, undefined]);
  expect(await counts(1, 3)).toEqual([undefined, undefined]);
});

it('finds the programmes of a channel that got another number, also after a restart and with a full disk', async () => {
  const now = Date.now();
  let hasChanged = false;
  const { household, playlist, store, file } = await openPlaylist(({ url, address }, response) => {
    const channels = [
      ['one.fr', 'FR', 'One HD'],
      ['two.fr', 'FR', 'Two'],
      ['nova.hr', 'HR', 'Nova TV'],
      ['nova.bg', 'BG', 'Nova TV FHD'],
    ] as const;
    const entries = channels.map(([id, group, name], at) =>
      entry(at + 1, name, `tvg-id="${id}" group-title="${group}"`),
    );
    const programmes = channels.map(([id]) => programme(id, id));
    response.writeHead(hasChanged ? 503 : 200);
    response.end(url === '/list' ? listOf(`${address}/guide`, entries) : `<tv>${programmes.join('')}</tv>`);
  });
  await household.put('playlist/home/list-guide/one/two', ['of an earlier version']);
  // Each ListGuides gets the same file. The mock also shows that making one does not open it yet;
  // that waits for the first question.
  const open = vi.fn(async () => file);
  const titles = async (guides: ListGuides, ...channels: [id: number, key: string][]) => {
    const asked = channels.map(([id, key]) => ({ id, key }));
    const found = await guides.programmesOf(household, playlist, asked);
    return channels.map(([id]) => found.get(id)?.[0]?.title);
  };
  const first = new ListGuides(open);
  expect(open).not.toHaveBeenCalled();
  // The last two channels share a key, so their numbers tell them apart.
  expect(await titles(first, [1, 'one'], [3, 'nova tv'], [4, 'nova tv'])).toEqual([
    'one.fr',
    'nova.hr',
    'nova.bg',
  ]);
  // From here on the server refuses all requests, so the answers must come from the records. The
  // numbers are swapped on purpose: the key decides, and a number matters only among channels with
  // the same key.
  hasChanged = true;
  expect(await titles(first, [2, 'one'], [1, 'two'])).toEqual(['one.fr', 'two.fr']);
  // All that the account keeps of it.
  expect([...store.keys()].filter((key) => key.includes('list-guide'))).toHaveLength(1);
  await first.close();

  // Writing fails from now on, but reading and removing still work. The second one therefore finds
  // what the first has stored.
  vi.spyOn(file, 'put').mockRejectedValue(new Error('disk full'));
  const second = new ListGuides(open);
  onTestFinished(() => second.close());
  expect(await titles(second, [2, 'one'], [1, 'two'], [4, 'nova tv'])).toEqual([
    'one.fr',
    'two.fr',
    'nova.bg',
  ]);
  hasChanged = false;
  // After 73 hours the stored guide is past the 72 of ENDED_MS and is removed. The new one cannot
  // be written and stays in memory, so the title is found although the file ends up empty.
  vi.useFakeTimers({ toFake: ['Date'], now: now + 73 * HOUR_MS });
  const third = new ListGuides(open);
  onTestFinished(() => third.close());
  expect(await titles(third, [2, 'one'])).toEqual(['one.fr']);
  expect([...file.keys()]).toEqual([]);
});

it('has the programmes of a channel that the provider adds, within an hour and for one more list, or at the next start', async () => {
  const names = ['one'];
  const asked: string[] = [];
  let breaksOff = false;
  const { titles, household, playlist, file } = await openPlaylist(({ url, address }, response) => {
    asked.push(url);
    const entries = names.map((name, at) => entry(at + 1, name, `tvg-id="${name}"`));
    const programmes = names.map((name) => programme(name, `News on ${name}`));
    // All entries arrive, but the connection breaks before the answer is ended, so the list must
    // not count as whole.
    if (breaksOff) response.write(listOf(`${address}/guide`, entries), () => response.destroy());
    else
      response.end(url === '/list' ? listOf(`${address}/guide`, entries) : `<tv>${programmes.join('')}</tv>`);
  });
  vi.useFakeTimers({ toFake: ['Date'] });
  const reported = vi.spyOn(console, 'error');
  expect(await titles(1)).toEqual(['News on one']);
  names.push('two');
  // It is unknown, and not without programmes.
  expect(await titles(2)).toEqual([undefined]);
  expect(asked).toEqual(['/list', '/guide']);
  vi.setSystemTime(Date.now() + HOUR_MS);
  breaksOff = true;
  expect(await titles(2)).toEqual([undefined]);
  expect(await titles(1)).toEqual(['News on one']);
  breaksOff = false;
  vi.setSystemTime(Date.now() + 15 * MINUTE_MS);
  asked.length = 0;
  // The guide is little more than an hour old and would normally be kept for 12. It is read again
  // because the new list has a channel that nobody has looked for in it.
  expect(await titles(2)).toEqual(['News on two']);
  expect(await titles(1, 2, 3)).toEqual(['News on one', 'News on two', undefined]);
  expect(asked).toEqual(['/list', '/guide']);
  names.push('three');
  const restarted = new ListGuides(async () => file);
  onTestFinished(() => restarted.close());
  const found = await restarted.programmesOf(household, playlist, [byNumber(3)]);
  expect(found.get(3)).toMatchObject([{ title: 'News on three' }]);
  expect(reported).not.toHaveBeenCalled();

  // The list names a guide, so listGuides goes on to its channels and meets this error. It is none
  // of the expected kinds, so it has to be reported, while known programmes are still given.
  vi.spyOn(M3uList.prototype, 'channels').mockRejectedValueOnce(new TypeError('A fault of ours'));
  reported.mockReturnValue();
  vi.setSystemTime(Date.now() + HOUR_MS);
  expect(await titles(1, 9)).toEqual(['News on one', undefined]);
  await vi.waitFor(() => expect(reported).toHaveBeenCalledOnce());
});

it.each([
  ['is broken', (response: ServerResponse) => response.writeHead(500).end(), 1],
  ['is refused', (response: ServerResponse) => response.writeHead(403).end(), 4],
  ['is gone', (response: ServerResponse) => response.writeHead(404).end(), 1],
  ['closes the connection', (response: ServerResponse) => response.destroy(), 2],
  // Until it is given up after a minute.
  ['is silent', () => void setImmediate(() => vi.advanceTimersByTime(61_000)), 1],
])(
  'reads the second guide of a server whose first one %s, and seldom tries that again',
  async (_, fail, mostForOneTry) => {
    let requests = 0;
    const { titles } = await openPlaylist(({ url, address }, response) => {
      if (url === '/list')
        response.end(listOf(`${address}/one,${address}/two`, [entry(1, 'A', 'tvg-id="a"'), entry(2, 'B')]));
      else if (url === '/two') response.end(`<tv>${programme('a', 'News')}</tv>`);
      else {
        requests++;
        fail(response);
      }
    });
    // The silent server is given up by a timer, so timers are faked here too, and a minute passes
    // at once. setImmediate stays real, as it has to move them.
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
    expect(await titles(1)).toEqual(['News']);
    // No guide has the second channel, so its 60 questions keep giving the first guide a chance to
    // be tried. Trying at each would make at least 60 requests; eight tries are allowed, each with
    // as many requests as its row says. More than three show that it is not given up for good.
    for (let minute = 0; minute < 180; minute += 3) {
      vi.setSystemTime(Date.now() + 3 * MINUTE_MS);
      await titles(2);
    }
    expect(requests).toBeGreaterThan(3);
    expect(requests).toBeLessThanOrEqual(8 * mostForOneTry);
  },
);

/** In their order. */
const COUNTRIES = (
  'AE AL AR AT AU BA BE BG BO BR CA CH CL CO CR CY CZ DE DK DO EC EE EG ES FI FR GE GR HK HR HU ID IE IL IN IS IT JM JO JP ' +
  'KE KR KZ LB LT LU LV MA MK MT MX MY NG NL NO NZ PA PE PH PK PL PT PY RO RS RU SA SE SG SI SK SV TH TN TR TW TZ UA'
).split(' ');
/**
 * With ALL_SOURCES, 23 files tell of no country. That is more than the 20 of MOST_GUIDES, so the
 * last three themes are not asked for.
 */
const THEMES = Array.from({ length: 22 }, (_, at) => `THEME_${at}_`);

it('reads only the guides of the channels that somebody looks at, one at a time', async () => {
  const files = ['ALL_SOURCES', ...COUNTRIES, ...THEMES].map((name) => `/files/epg_ripper_${name}1.xml.gz`);
  // Channel 5 shares its country with channel 2, but is left out of the guides below, so the
  // search has to go on past the French one.
  const channels = ['AL', 'FR', 'IT', 'HU', 'FR'].map((country, at) => ({ country, id: at + 1 }));
  const asked: string[] = [];
  let [open, mostOpen, status] = [0, 0, 200];
  const { titles } = await openPlaylist(({ url, address }, response) => {
    if (url === '/list') {
      const entries = channels.map(({ country, id }) =>
        entry(id, `C${id}`, `tvg-id="c${id}" group-title="${country}"`),
      );
      return response.end(listOf(files.map((file) => address + file).join(), entries));
    }
    asked.push(/ripper_(\w+)1\./.exec(url)![1]!);
    // It is given up at once, but its connection closes only after the next one has opened.
    if (url.includes('ALL_SOURCES')) return response.writeHead(200, { 'Content-Length': 2e8 }).write('<tv>');
    // Counts the answers that are open at once. The highest count has to stay at 1 to the end.
    mostOpen = Math.max(mostOpen, ++open);
    response.once('close', () => open--);
    if (status !== 200) return response.writeHead(status).end();
    if (url.includes('THEME')) return response.writeHead(404).end();
    const own = channels.filter(({ country, id }) => id < 5 && url.includes(`_${country}1.`));
    const programmes = own.map(({ id, country }) => programme(`c${id}`, country));
    return response.end(gzipSync(`<tv>${programmes.join('')}</tv>`));
  });
  vi.useFakeTimers({ toFake: ['Date'] });

  expect(await titles(1)).toEqual(['AL']);
  expect(await titles(2)).toEqual(['FR']);
  expect(await titles(3)).toEqual(['IT']);
  expect(await titles(1, 2, 3)).toEqual(['AL', 'FR', 'IT']);
  expect(asked).toEqual(['AL', 'FR', 'IT']);

  // Two of them fail, so their server rests. What is known stays.
  vi.setSystemTime(Date.now() + 13 * HOUR_MS);
  status = 503;
  asked.length = 0;
  expect(await titles(2, 3)).toEqual(['FR', 'IT']);
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  expect(await titles(2, 4)).toEqual(['FR', undefined]);
  expect(asked).toHaveLength(2);

  status = 200;
  asked.length = 0;
  // On a busy machine the refusal is noted only now, and the pause begins anew.
  const askAgain = async () => {
    vi.setSystemTime(Date.now() + HOUR_MS);
    expect(await titles(2)).toEqual(['FR']);
    await vi.waitUntil(() => asked.length > 0, { timeout: 2000 });
  };
  // Tried once more if no request came within two seconds, now with the clock another hour on.
  await askAgain().catch(askAgain);
  expect(asked).toEqual(['FR']);

  // A channel that no guide has: neither those of other countries are read, nor all without one.
  asked.length = 0;
  await vi.waitFor(async () => expect(await titles(5)).toEqual(['']), 20_000);
  expect(asked).toEqual(['ALL_SOURCES', ...THEMES.slice(0, 19)]);
  expect(mostOpen).toBe(1);
});

it('finds what is on in the whole list, also after a restart, and reads nothing for that', async () => {
  const asked: string[] = [];
  const { guides, household, playlist, file, titles } = await openPlaylist(({ url, address }, response) => {
    asked.push(url);
    const entries = [
      entry(1, 'One HD', 'tvg-id="one" group-title="Best"'),
      entry(2, 'Two', 'tvg-id="two" tvg-shift=1'),
      entry(3, 'One 4K', 'tvg-id="one" group-title="All"'),
    ];
    // On the second channel all is an hour later: "Early" runs from -1 to 0.5 and is still on,
    // with "Late" next. On the first, "Early" ended half an hour ago.
    const programmes = ['one', 'two'].flatMap((id) => [
      programme(id, 'Early', timeIn(-2), timeIn(-0.5)),
      programme(id, 'Late', timeIn(-0.5), timeIn(2)),
    ]);
    response.end(url === '/list' ? listOf(`${address}/guide`, entries) : `<tv>${programmes.join('')}</tv>`);
  });
  const find = (from: ListGuides, wanted: string) =>
    from.showing(household, playlist, (title) => title === wanted);
  expect(await find(guides, 'Late')).toEqual([]);
  expect(asked).toEqual([]);
  // Asking for one channel stores the list and the whole guide, and with them what the search
  // needs for the others.
  await titles(1);
  asked.length = 0;
  const restarted = new ListGuides(async () => file);
  onTestFinished(() => restarted.close());
  for (const each of [guides, restarted]) {
    // Lengths must match too, so no other channel may be found. The empty object stands for
    // "Early", which the search has already matched.
    expect(await find(each, 'Early')).toMatchObject([{ streamId: 2, programmes: [{}, { title: 'Late' }] }]);
    // The viewer may have hidden one of the groups.
    const one = { streamId: 1, name: 'One HD', group: 'Best;All' };
    expect(await find(each, 'Late')).toMatchObject([one, { streamId: 2 }]);
  }
  expect(asked).toEqual([]);
});
