import { ProviderClock } from './clock.ts';
import { type Programme, programmes } from './guide.ts';
import type { ProviderParts } from './provider_parts.ts';

const DAY_SECONDS = 86_400;
const SHORT_GUIDE_PROGRAMMES = 4;
const GUIDE_PAGE_ITEMS = 10;

type Query = Record<string, string | undefined>;

/** The three forms in which a portal tells its programmes. */
export class PortalGuide {
  constructor(private readonly parts: ProviderParts) {}

  /** The programmes of the next hours, by channel. */
  *whole(hours: number) {
    const { catalogue, troubles } = this.parts;
    const now = Math.floor(Date.now() / 1000);
    let between = '{"js":{"data":{';
    for (const stream of troubles.guideIsTable ? [] : catalogue.live()) {
      const id = catalogue.liveId(stream);
      const rows = this.#rows(id, now, now + hours * 3600);
      if (rows.length === 0) continue;
      yield `${between}"${id}":${JSON.stringify(rows)}`;
      between = ',';
    }
    yield between === ',' ? '}}}' : '{"js":{"data":[]}}';
  }

  /** What a channel shows now and next. */
  next({ ch_id, size }: Query) {
    if (this.parts.troubles.guideIsTable) return [];
    const now = Math.floor(Date.now() / 1000);
    return this.#rows(Number(ch_id), now, now + DAY_SECONDS).slice(0, Number(size) || SHORT_GUIDE_PROGRAMMES);
  }

  /** One day of a channel, which may be past, in pages. Page 0 is the one with what is on. */
  page({ ch_id, date = '', p }: Query, zone: string | undefined) {
    const clock = zone ? new ProviderClock(zone) : this.parts.clock;
    const start = clock.read(`${date}:00-00`) ?? 0;
    const rows = this.#rows(Number(ch_id), start, start + DAY_SECONDS);
    const onAir = rows.findIndex(({ stop_timestamp }) => stop_timestamp * 1000 > Date.now());
    const pageOnAir = Math.floor(Math.max(0, onAir) / GUIDE_PAGE_ITEMS) + 1;
    const first = ((Number(p) || pageOnAir) - 1) * GUIDE_PAGE_ITEMS;
    const data = rows.slice(first, first + GUIDE_PAGE_ITEMS);
    return {
      total_items: rows.length,
      max_page_items: GUIDE_PAGE_ITEMS,
      selected_item: 0,
      cur_page: Number(p) ? 0 : pageOnAir,
      data,
    };
  }

  #rows(id: number, from: number, to: number) {
    const stream = this.parts.catalogue.liveById(id);
    if (!stream?.channel || !stream.guideId || this.parts.troubles.hasNoGuide) return [];
    return Array.from(programmes(stream.channel, from, to), (programme) => this.#row(id, programme));
  }

  #row(id: number, { start, stop, title, description }: Programme) {
    const { clock, catalogue } = this.parts;
    return {
      id: `${id}_${start}`,
      ch_id: String(id),
      time: clock.text(start),
      time_to: clock.text(stop),
      duration: stop - start,
      name: title,
      descr: description,
      start_timestamp: start,
      stop_timestamp: stop,
      mark_archive: catalogue.liveById(id)?.archiveDays && stop * 1000 < Date.now() ? 1 : 0,
    };
  }
}
