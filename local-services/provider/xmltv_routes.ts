/*
 * Answers requests for the XMLTV guide with one generated document, plain or gzipped. After the
 * password check, a generator writes the channels and then their programmes piece by piece, and
 * the answer passes that text on as a stream. Both passes take their channels from the same
 * filter, so a programme refers to a channel id that the document has declared.
 */
import { type Context, Hono } from 'hono';
import type { WorldChannel } from '../world.ts';
import { streamText } from './answers.ts';
import { programmes } from './guide.ts';
import { type ProviderParts, pictureOf } from './provider_parts.ts';

const DAY = 86_400;

/** Serves the XMLTV guide, both with content encoding and as a gzip file without that header. */
export function xmltvRoutes(parts: ProviderParts) {
  const answer = (context: Context) => {
    const viewer = parts.viewers.byPassword(context.req.query('username'), context.req.query('password'));
    // An unknown login and an account that is expired, banned or disabled get the same empty 403.
    if (viewer?.status !== 'Active') return context.text('', 403);
    const plain = streamText(guideText(parts), 'application/xml; charset=utf-8');
    const isFile = context.req.path.endsWith('.gz');
    // The path decides first: a ".gz" address is packed whatever the client accepts. "/xmltv.php"
    // is packed only if "Accept-Encoding" names gzip.
    if (!isFile && !context.req.header('Accept-Encoding')?.includes('gzip')) return plain;
    const packed = plain.body!.pipeThrough(new CompressionStream('gzip'));
    // Without "Content-Encoding" the client receives the file still packed and must unpack it
    // itself. With it, HTTP clients undo the compression before they hand over the text.
    const headers = isFile
      ? { 'Content-Type': 'application/octet-stream' }
      : { 'Content-Type': 'application/xml', 'Content-Encoding': 'gzip' };
    return new Response(packed, { headers });
  };
  return new Hono().get('/xmltv.php', answer).get('/epg.xml.gz', answer);
}

function* guideText(parts: ProviderParts) {
  yield '<?xml version="1.0" encoding="utf-8" ?>\n<!DOCTYPE tv SYSTEM "xmltv.dtd">\n<tv generator-info-name="panel">\n';
  for (const channel of channelsOf(parts)) {
    const icon = pictureOf(parts, channel.logoPath);
    yield `  <channel id="${channel.guideId}">\n    <display-name>${escaped(channel.name)}</display-name>\n`;
    yield `    <icon src="${escaped(icon)}" />\n  </channel>\n`;
  }
  const now = Math.floor(Date.now() / 1000);
  const { clock, troubles } = parts;
  // With `hasNoGuide` the channels above are still listed; only the programmes are left out.
  for (const channel of troubles.hasNoGuide ? [] : channelsOf(parts)) {
    // Times are in seconds. The window runs from one day back to two days ahead of the moment the
    // programmes begin to be written.
    for (const { start, stop, title, description } of programmes(channel, now - DAY, now + 2 * DAY)) {
      yield `  <programme start="${clock.guideText(start)}" stop="${clock.guideText(stop)}" channel="${channel.guideId}">\n`;
      yield `    <title lang="${channel.language}">${escaped(title)}</title>\n    <desc>${escaped(description)}</desc>\n  </programme>\n`;
    }
  }
  yield '</tv>\n';
}

/** Yields each channel once, although it has several streams. */
function* channelsOf({ catalogue }: ProviderParts): Generator<WorldChannel> {
  // Compares with the previous index only, so the streams of a channel must follow one another in
  // the catalogue. Indexes 3, 3, 4 yield channels 3 and 4, but 3, 4, 3 would yield 3 twice. A
  // stream without a channel leaves `last` as it is.
  let last = -1;
  for (const { channel, isAdult } of catalogue.live()) {
    if (channel && !isAdult && channel.index !== last) yield channel;
    last = channel?.index ?? last;
  }
}

/**
 * All four characters are replaced in a single pass, so the ampersands that the replacements bring
 * in are not escaped again.
 */
const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => ESCAPES[character]!);
