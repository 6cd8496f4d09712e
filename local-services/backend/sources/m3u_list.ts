import { ask } from './ask.ts';
import { type Source, type SourceAddress, type SourceState, UNREACHABLE } from './source.ts';

const CHECK_MS = 15_000;
const LIST_MS = 120_000;
const FIRST_CHARACTERS = 8192;

export class M3uList implements Source {
  readonly #address: string;

  constructor({ url }: Omit<SourceAddress, 'type'>) {
    this.#address = url;
  }

  async check(): Promise<SourceState> {
    const response = await ask(this.#address, CHECK_MS);
    if (!response) return UNREACHABLE;
    let start = '';
    for await (const piece of textOfBody(response)) {
      start += piece;
      if (start.length >= FIRST_CHARACTERS) break;
    }
    if (/#EXT(M3U|INF)/.test(start)) return { status: 'ONLINE' };
    return { status: 'OFFLINE', statusReason: 'no_playlist', message: 'This address holds no playlist.' };
  }

  async count() {
    const response = await ask(this.#address, LIST_MS);
    if (!response) return {};
    const series = new Set<string>();
    let [channelCount, movieCount, name, rest] = [0, 0, '', ''];
    const readLine = (line: string) => {
      if (line.startsWith('#EXTINF')) name = line.slice(line.lastIndexOf(',') + 1).trim();
      if (line === '' || line.startsWith('#')) return;
      if (line.includes('/series/')) series.add(name.replace(/\s*\bS\d+\s*E\d+.*$/i, ''));
      else if (line.includes('/movie/') || /\.(mkv|mp4|avi)$/i.test(line)) movieCount++;
      else channelCount++;
    };
    for await (const piece of textOfBody(response)) {
      const lines = (rest + piece).split('\n');
      rest = lines.pop()!;
      for (const line of lines) readLine(line.trim());
    }
    readLine(rest.trim());
    return { channelCount, movieCount, seriesCount: series.size };
  }
}

const textOfBody = (response: Response) => response.body!.pipeThrough(new TextDecoderStream());
