interface TraceEvent {
  name: string;
  ph: string;
  pid: number;
  tid: number;
  ts: number;
  dur?: number;
  /** The part of `dur` in which this thread ran; the rest went to other programs. */
  tdur?: number;
  args: { name?: string; chrome_mojo_event_info?: { mojo_interface_tag?: string } };
}

/** Returns the page's longest task, ignoring those that this benchmark causes. */
export function longestTaskOf(trace: Buffer) {
  const events: TraceEvent[] = JSON.parse(trace.toString()).traceEvents;
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const pages = new Set(events.filter(({ args }) => args?.name === 'CrRendererMain').map(threadOf));
  const done = events.filter((event) => event.ph === 'X' && pages.has(threadOf(event)));
  const questions = done.filter(({ args }) =>
    args?.chrome_mojo_event_info?.mojo_interface_tag?.includes('DevTools'),
  );
  const isOurs = ({ ts, dur = 0 }: TraceEvent) =>
    !questions.some((question) => question.ts >= ts && question.ts <= ts + dur);
  const tasks = done
    .filter(({ name }) => name.endsWith('RunTask'))
    .sort((a, b) => (b.tdur ?? 0) - (a.tdur ?? 0));
  return (tasks.find(isOurs)?.tdur ?? 0) / 1000;
}
