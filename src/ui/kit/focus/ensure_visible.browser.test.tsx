import { afterEach, expect, it } from 'vitest';
import { ensureVisible } from './ensure_visible.ts';

afterEach(() => document.body.replaceChildren());

it.each([
  ['ltr', 1],
  ['rtl', -1],
])('shows the start of a row that is longer than its view (%s)', (dir, sign) => {
  document.body.innerHTML = `
    <div dir="${dir}" style="width: 200px; overflow-x: auto"><div style="width: 900px; height: 9px"></div></div>`;
  const view = document.body.firstElementChild!;
  view.scrollLeft = sign * 300;
  ensureVisible(view.firstElementChild!, { alignment: 'nearest', durationMs: 0 });
  expect(Math.abs(view.scrollLeft)).toBe(0);
});
