import type { PlayerEngineState } from '../engine/player_engine.ts';

const WINDOW_MS = 180_000;
const SHORTEST_STALL_MS = 1000;
const LONG_STALL_MS = 8000;
const STALL_COUNT = 3;
const SEEK_SECONDS = 5;

type Sample = Pick<PlayerEngineState, 'isBuffering' | 'isPlaying' | 'positionSeconds'>;

/** Detects a film that keeps stalling. Buffering at the start and after a seek does not count. */
export class StutterDetector {
  #stallStarts: number[] = [];
  #stallStartedAt: number | null = null;
  #isAfterSeek = false;
  #lastPlayingSeconds: number | null = null;

  /** Takes a sample every second, and returns whether a lighter version should be suggested. */
  evaluateStutter(sample: Sample, now: number) {
    return sample.isBuffering ? this.#whileBuffering(sample, now) : this.#whileFlowing(sample, now);
  }

  #whileBuffering({ isPlaying, positionSeconds }: Sample, now: number) {
    if (this.#lastPlayingSeconds === null || !isPlaying || this.#isAfterSeek) return false;
    if (this.#stallStartedAt !== null) return now - this.#stallStartedAt >= LONG_STALL_MS;
    if (Math.abs(positionSeconds - this.#lastPlayingSeconds) > SEEK_SECONDS) this.#isAfterSeek = true;
    else this.#stallStartedAt = now;
    return false;
  }

  #whileFlowing({ isPlaying, positionSeconds }: Sample, now: number) {
    const startedAt = this.#stallStartedAt;
    this.#stallStartedAt = null;
    this.#isAfterSeek = false;
    if (startedAt !== null && now - startedAt >= SHORTEST_STALL_MS) this.#stallStarts.push(startedAt);
    if (isPlaying) this.#lastPlayingSeconds = positionSeconds;
    this.#stallStarts = this.#stallStarts.filter((start) => now - start <= WINDOW_MS);
    return this.#stallStarts.length >= STALL_COUNT;
  }
}
