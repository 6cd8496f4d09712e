import { elementsOf } from '#core/json_elements.ts';
import { RowGrouping } from '#provider/catalogue/group_rows.ts';
import { timed } from './report.ts';

const TIMES = 7;

export interface GroupingTimes {
  plainMs: number;
  groupedMs: number;
}

/** The same in Node and in a worker of the browser. */
export const measureGrouping = async (text: string): Promise<GroupingTimes> => ({
  plainMs: await timed(TIMES, () => JSON.parse(text)),
  groupedMs: await timed(TIMES, () => groupFilms(text)),
});

/** As the worker of the application does it. */
function groupFilms(text: string) {
  const grouping = new RowGrouping('movies');
  for (const rows of elementsOf(text)) grouping.add(rows);
  return grouping.items();
}
