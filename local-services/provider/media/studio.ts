import { readFile } from 'node:fs/promises';
import { CLIPS, type ClipName, SUBTITLES } from '../../clips/index.ts';
import { type Clip, GROUP_SECONDS, readClip } from './clip.ts';
import { drawGroup } from './drawn_group.ts';
import { matroskaFilm } from './matroska.ts';
import { mp4Film } from './mp4.ts';
import type { RepeatingFile } from './repeating_file.ts';
import { readSubtitles } from './subtitles.ts';
import { transportStream } from './transport_stream.ts';

export type Container = 'mkv' | 'mp4';

const KEPT_GROUPS = 64;
const KEPT_FILMS = 16;

/** Makes channels and films of any length out of the short clips. */
export class Studio {
  readonly #clips = new Map<ClipName, Promise<Clip>>();
  readonly #groups = new Map<string, Buffer>();
  readonly #films = new Map<string, Promise<RepeatingFile>>();
  #subtitles?: Promise<{ language: string; lines: ReturnType<typeof readSubtitles> }[]>;

  /**
   * Returns one group of a channel, shared by all its viewers. `clock` gives the text drawn in the picture. The sound
   * tracks name their languages unless `hidesLanguages` is set.
   */
  async channelGroup(
    name: ClipName,
    channel: number,
    group: number,
    clock: (seconds: number) => string,
    hidesLanguages = false,
  ) {
    const known = await this.#clip(name);
    const clip = hidesLanguages
      ? { ...known, sounds: known.sounds.map((sound) => ({ ...sound, language: '' })) }
      : known;
    return keep(this.#groups, KEPT_GROUPS, `${name} ${channel} ${group} ${hidesLanguages}`, () => {
      const left = String(channel);
      const pictures = drawGroup(clip, group, group * GROUP_SECONDS, (seconds) => ({
        left,
        right: clock(seconds),
      }));
      return transportStream(clip, group, pictures);
    });
  }

  /** `number` is shown in the picture. */
  film(name: ClipName, container: Container, number: number, seconds: number) {
    return keep(this.#films, KEPT_FILMS, `${name} ${container} ${number} ${seconds}`, async () => {
      const clip = await this.#clip(name);
      this.#subtitles ??= Promise.all([subtitles('fra', SUBTITLES.fr), subtitles('eng', SUBTITLES.en)]);
      const film = {
        clip,
        number,
        groups: Math.ceil(seconds / GROUP_SECONDS),
        subtitles: await this.#subtitles,
      };
      return container === 'mp4' ? mp4Film(film) : matroskaFilm(film);
    });
  }

  #clip(name: ClipName) {
    let clip = this.#clips.get(name);
    if (!clip) {
      clip = readClip(CLIPS[name]);
      this.#clips.set(name, clip);
    }
    return clip;
  }
}

const subtitles = async (language: string, file: URL) => ({
  language,
  lines: readSubtitles(await readFile(file, 'utf8')),
});

/** Caches a value, and evicts the oldest entry when the cache is full. */
function keep<Value>(made: Map<string, Value>, most: number, key: string, make: () => Value) {
  let value = made.get(key);
  if (value === undefined) {
    value = make();
    made.set(key, value);
    if (made.size > most) made.delete(made.keys().next().value!);
  }
  return value;
}
