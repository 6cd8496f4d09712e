import { setPriority } from 'node:os';
import { unpacked } from '#host/requests/unpacked.ts';
import { keyChannels } from '#text/channels/channel_index.ts';
import { XmltvTokenizer } from '#text/xmltv_tokenizer.ts';
import { HOUR_S, type HourProgramme, hourRecord, inHourOf } from './guide_hours.ts';
import { plainGuideId } from './listed_channels.ts';

/**
 * Reads an XMLTV guide in a process of its own. Some guides are as large as 300 MB, and the memory for them
 * would stay with the host, whose other work would stop meanwhile. The file arrives at the standard input.
 */
export interface GuideQuestion {
  /** The channels whose programmes are wanted, as a playlist describes them. */
  channels: readonly { guideIds: readonly string[]; names: readonly string[]; group: string }[];
  /** Of the guide's own channels, for those that name none. */
  country: string | null;
  /** Seconds since 1970. */
  from: number;
  to: number;
}
export interface GuideProgramme {
  title: string;
  description: string;
  /** Seconds since 1970. */
  start: number;
  stop: number;
}
export interface GuideSummary {
  /** For each wanted channel, the one of the guide that is meant, or null when the guide lacks it. */
  channels: (string | null)[];
  /** False when the document was something else, such as a web page. */
  isGuide: boolean;
  /** False when it broke off. */
  isWhole: boolean;
}
/** What a guide's records hold: the programmes of a channel, or of an hour. */
export type RecordedProgrammes = GuideProgramme[] | HourProgramme[];
/** One for each channel of the guide and for each hour, and a summary at the end. */
export type GuideAnswer = { record: string; programmes: RecordedProgrammes } | GuideSummary;

/** By then the guide is read again. */
const SEARCHED_S = 15 * HOUR_S;
const MOST_PROGRAMMES = 100;
const LONGEST_TITLE = 200;
const LONGEST_DESCRIPTION = 1000;

// Playback and the page have priority.
setPriority(10);
process.once('disconnect', () => process.exit());
process.once('message', async (question: GuideQuestion) => {
  const guide = await readGuide(question);
  for (const [record, programmes] of guide.programmes) await send({ record, programmes });
  for (let time = question.from; time < Date.now() / 1000 + SEARCHED_S; time += HOUR_S) {
    const programmes = [...guide.programmes].flatMap(([channel, all]) => inHourOf(time, channel, all));
    if (programmes.length > 0) await send({ record: hourRecord(time), programmes });
  }
  await send({ channels: question.channels.map(guide.channelOf), ...guide.state });
  process.disconnect();
});

const send = (answer: GuideAnswer) =>
  new Promise<void>((resolve, reject) => {
    process.send!(answer, undefined, undefined, (error) => (error ? reject(error) : resolve()));
  });

async function readGuide({ channels, country: guideCountry, from, to }: GuideQuestion) {
  const wanted = new Set(channels.flatMap(({ guideIds }) => guideIds.map(plainGuideId)));
  const keys = channels.map(({ names, group, guideIds: [epgId = null] }) =>
    keyChannels(names.map((name) => ({ streamId: 0, name, group, epgId, alternativeNames: [] }))),
  );
  const wantedNames = new Set(keys.flat().map(({ key }) => key));
  const named = new Map<string, { id: string; country: string | null }[]>();
  const programmes = new Map<string, GuideProgramme[]>();
  const tokenizer = new XmltvTokenizer({
    wanted,
    fromSec: from,
    toSec: to,
    perChannelMax: MOST_PROGRAMMES,
    onChannel(id, names) {
      const found = keyChannels(
        names.map((name) => ({ streamId: 0, name, group: null, epgId: id, alternativeNames: [] })),
      );
      for (const { key, country } of found) {
        if (!wantedNames.has(key)) continue;
        wanted.add(id);
        named.set(key, [...(named.get(key) ?? []), { id, country: country ?? guideCountry }]);
      }
    },
  });
  try {
    for await (const piece of await unpacked(process.stdin))
      for (const { channel, title, description, start, stop } of tokenizer.feed(piece)) {
        const programme = copied({
          title: title.slice(0, LONGEST_TITLE),
          description: description.slice(0, LONGEST_DESCRIPTION),
          start,
          stop,
        });
        if (!programmes.get(channel)?.push(programme)) programmes.set(channel, [programme]);
      }
  } catch {
    // A compressed guide that is damaged or breaks off. What came before is as good as ever.
  }

  /**
   * The guide's id for a channel decides, or else its name, if that does not name a
   * channel of another country.
   */
  const channelOf = (channel: GuideQuestion['channels'][number], place: number) => {
    const id = channel.guideIds.map(plainGuideId).find((one) => programmes.has(one));
    if (id !== undefined) return id;
    for (const { key, country } of keys[place]!) {
      const called = (named.get(key) ?? []).filter((one) => programmes.has(one.id));
      const found =
        called.find((one) => one.country === country) ?? called.find((one) => !one.country || !country);
      if (found) return found.id;
    }
    return null;
  };
  const { isGuide, isWhole } = tokenizer;
  return { programmes, channelOf, state: { isGuide, isWhole } };
}

/** A part of a text keeps the whole text in memory: 190 MB for 2,000 channels, in place of 90. */
const copied = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));
