export interface Measurement {
  what: string;
  value: number;
  unit: string;
  /** The same work without the application, measured in the same run. */
  yardstick: { what: string; value: number };
  goal?: string;
}

/** One line for each measurement, beside its yardstick. */
export function report({ what, value, unit, yardstick, goal }: Measurement) {
  const shown = (number: number) => `${Number(number.toPrecision(3))} ${unit}`;
  const aim = goal ? `   goal: ${goal}` : '';
  console.log(`${what}: ${shown(value)}   ${yardstick.what}: ${shown(yardstick.value)}${aim}`);
}

/** Returns the median duration of several runs in milliseconds, so that one outlier does not count. */
export async function timed(times: number, work: () => unknown) {
  const taken: number[] = [];
  for (let time = 0; time < times; time++) {
    const begin = performance.now();
    await work();
    taken.push(performance.now() - begin);
  }
  return taken.sort((a, b) => a - b)[Math.floor(times / 2)] ?? Number.NaN;
}
