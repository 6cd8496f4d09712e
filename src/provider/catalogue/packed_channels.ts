/*
 * Packs live channels into a smaller form and makes them again. What channels share is kept once
 * as a pattern, their ids go into one flat row of numbers, and their names, logos and guide ids
 * into three packed texts. Nothing marks where a channel begins, so unpack must read the numbers
 * in just the order in which pack wrote them, and take one text of each sort per channel.
 */
import type { PackedForm } from '#core/storage/packed_list.ts';
import { type PackedTexts, packTexts, TextsReader } from '#core/storage/packed_texts.ts';
import type { ChannelVersion, LiveChannel } from './records.ts';

/** What many channels of a list have in common. */
interface Pattern
  extends Omit<LiveChannel, 'streamId' | 'name' | 'logo' | 'epgChannelId' | 'versions' | 'otherStreamIds'> {
  /** Its versions, under the name that they have in the stored form. */
  resolutions: Omit<ChannelVersion, 'streamId'>[];
  /**
   * A count alone, which tells unpack how many ids to take from `numbers`.
   */
  otherStreams: number;
}

interface PackedChannels {
  patterns: Pattern[];
  /** For each channel: the index of its pattern, its stream id, and those of its versions and other streams. */
  numbers: number[];
  names: PackedTexts;
  logos: PackedTexts;
  guideIds: PackedTexts;
}

const NONE: readonly number[] = [];

export const packedChannels: PackedForm<LiveChannel> = {
  version: 2,

  pack(channels): PackedChannels {
    const patterns: Pattern[] = [];
    const places = new Map<string, number>();
    const numbers = channels.flatMap(
      ({ streamId, name, logo, epgChannelId, versions, otherStreamIds, ...common }) => {
        const pattern = {
          ...common,
          resolutions: versions.map(({ streamId, ...rest }) => rest),
          otherStreams: otherStreamIds.length,
        };
        // Equal patterns meet in the map through their text. It depends on the order of
        // properties, so another order costs a second pattern but loses nothing.
        const key = JSON.stringify(pattern);
        // push returns the new length, so the first pattern gets place 0.
        if (!places.has(key)) places.set(key, patterns.push(pattern) - 1);
        // Channel 5 of pattern 0, with versions 5 and 6 and another stream 9, becomes 0, 5, 5, 6,
        // 9.
        return [
          places.get(key)!,
          streamId,
          ...versions.map((version) => version.streamId),
          ...otherStreamIds,
        ];
      },
    );
    return {
      patterns,
      numbers,
      names: packTexts(channels.map(({ name }) => name)),
      logos: packTexts(channels.map(({ logo }) => logo)),
      guideIds: packTexts(channels.map(({ epgChannelId }) => epgChannelId)),
    };
  },

  *unpack(packed) {
    const { patterns, numbers, ...texts } = packed as PackedChannels;
    const names = new TextsReader(texts.names);
    const logos = new TextsReader(texts.logos);
    const guideIds = new TextsReader(texts.guideIds);
    let at = 0;
    // Moves `at` on by one for each version, so it must run before the other streams are taken.
    const toVersion = (version: Pattern['resolutions'][number]) => ({
      streamId: numbers[at++]!,
      ...version,
    });
    // With `at` at 4 and a count of 1, moves `at` to 5 and returns the number at place 4.
    const takeNumbers = (count: number) => {
      if (count === 0) return NONE;
      at += count;
      return numbers.slice(at - count, at);
    };
    while (at < numbers.length) {
      const pattern = patterns[numbers[at++]!]!;
      // Properties are evaluated from top to bottom, which keeps the reads in step: stream id,
      // versions, other streams. Lists such as `categoryIds` are shared by all channels of a
      // pattern, which relies on records never being changed.
      yield {
        streamId: numbers[at++]!,
        name: names.next() ?? '',
        displayName: pattern.displayName,
        logo: logos.next(),
        categoryId: pattern.categoryId,
        categoryIds: pattern.categoryIds,
        epgChannelId: guideIds.next(),
        added: pattern.added,
        isAdult: pattern.isAdult,
        versions: pattern.resolutions.map(toVersion),
        otherStreamIds: takeNumbers(pattern.otherStreams),
        formerNames: pattern.formerNames,
      };
    }
  },
};
