/**
 * Turns SRT text into timed lines; entries are split at blank lines and each entry's first line is
 * dropped.
 */
export interface SubtitleLine {
  fromMs: number;
  toMs: number;
  text: string;
}

/** Parses our own SRT files. It is not a general parser. */
export function readSubtitles(text: string): SubtitleLine[] {
  return text
    .trim()
    .split(/\n\n+/)
    .map((entry) => {
      const [, times, ...lines] = entry.split('\n');
      const [fromMs, toMs] = times!.split(' --> ').map(timeOf) as [number, number];
      return { fromMs, toMs, text: lines.join('\n') };
    });
}

function timeOf(text: string) {
  // `00:01:02,500` splits into 0, 1, 2 and 500, which gives 62500 ms.
  const [hours, minutes, seconds, ms] = text.split(/[:,]/).map(Number) as [number, number, number, number];
  return ((hours * 60 + minutes) * 60 + seconds) * 1000 + ms;
}
