/*
 * Answers a message of list bytes with the times of grouping them.
 */
import { measureGrouping } from '../xtream_grouping.ts';

self.onmessage = async ({ data }: MessageEvent<Uint8Array>) => self.postMessage(await measureGrouping(data));
