// How long a test waits for something before it fails. Alone on a quiet machine it fails soon. In a whole run all
// cores are busy and everything takes ten times as long, so `npm test` sets BUSY_MACHINE, and so may you.
const isBusy = process.env.BUSY_MACHINE === '1';

/** For one condition, such as a text that should appear. */
export const conditionMs = isBusy ? 90_000 : 10_000;
/** For one unit test. Browser tests start a host each, and always have the longer time. */
export const unitTestMs = isBusy ? 300_000 : 60_000;
export const browserTestMs = 300_000;
/** Players and hosts share a busy machine: only what fails twice there is a fault. */
export const retries = isBusy ? 1 : 0;
