import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { PreferencesStore } from '#platform/platform.ts';

const KEY = 'measured_quality_by_stream_v1';
const MOST = 3000;

/** The measured quality of films and series, keyed by "movie:12" or "series:7". */
export class MeasuredQualities {
  /** Ordered from the oldest measurement to the newest. */
  #labels: Map<string, string> | null = null;

  constructor(private readonly preferences: PreferencesStore) {}

  measuredQualityOf(streamKey: string) {
    return this.#read().get(streamKey) ?? null;
  }

  setMeasuredQuality(streamKey: string, label: string) {
    const labels = this.#read();
    if (labels.get(streamKey) === label) return;
    labels.delete(streamKey);
    labels.set(streamKey, label);
    this.#labels = new Map([...labels].slice(-MOST));
    const text = JSON.stringify(Object.fromEntries(this.#labels));
    // If the write fails, the quality is measured again later.
    void this.preferences.set(KEY, text).catch(ignoreExpectedFailure);
  }

  #read() {
    this.#labels ??= new Map(readLabels(this.preferences.getText(KEY)));
    return this.#labels;
  }
}

function readLabels(text: string | undefined): [string, string][] {
  try {
    const stored: unknown = JSON.parse(text ?? '{}');
    return Object.entries(stored ?? {}).filter(([, label]) => typeof label === 'string');
  } catch {
    return [];
  }
}
