/** The provider has its own time zone, in which it writes all formatted times. */
export class ProviderClock {
  readonly zone: string;
  readonly #format: Intl.DateTimeFormat;
  readonly #offsets = new Map<number, number>();

  constructor(zone: string) {
    this.zone = zone;
    this.#format = new Intl.DateTimeFormat('en-GB', { timeZone: zone, timeZoneName: 'longOffset' });
  }

  /** Returns the offset from UTC in seconds. */
  offset(seconds: number) {
    // Clocks change at full quarters of an hour.
    const quarter = Math.floor(seconds / 900);
    let offset = this.#offsets.get(quarter);
    if (offset === undefined) {
      const name = this.#format.formatToParts(quarter * 900_000).find(({ type }) => type === 'timeZoneName');
      const [, sign, hours, minutes] = /([+-])(\d+):(\d+)/.exec(name?.value ?? '') ?? [];
      offset = sign ? (sign === '-' ? -1 : 1) * (Number(hours) * 3600 + Number(minutes) * 60) : 0;
      if (this.#offsets.size > 5000) this.#offsets.clear();
      this.#offsets.set(quarter, offset);
    }
    return offset;
  }

  /** "2026-03-09 14:30:00" */
  text(seconds: number) {
    return new Date((seconds + this.offset(seconds)) * 1000).toISOString().slice(0, 19).replace('T', ' ');
  }

  /** "20260309143000 +0100" */
  guideText(seconds: number) {
    const minutes = Math.abs(this.offset(seconds)) / 60;
    const sign = this.offset(seconds) < 0 ? '-' : '+';
    const offset = [minutes / 60, minutes % 60].map((part) => String(Math.floor(part)).padStart(2, '0'));
    return `${this.text(seconds).replace(/\D/g, '')} ${sign}${offset.join('')}`;
  }

  /** Parses a start time from a catch-up address: "2026-03-09:14-30". */
  read(start: string) {
    const [, day, hour, minute, second] =
      /^(\d{4}-\d\d-\d\d)[:_ ](\d\d)[-:](\d\d)(?:[-:](\d\d))?$/.exec(start) ?? [];
    const local = Date.parse(`${day}T${hour}:${minute}:${second ?? '00'}Z`) / 1000;
    return Number.isNaN(local) ? null : this.instantOf(local);
  }

  /** Takes a time of this zone, in seconds as if it were UTC. */
  instantOf(local: number) {
    return local - this.offset(local - this.offset(local));
  }
}
