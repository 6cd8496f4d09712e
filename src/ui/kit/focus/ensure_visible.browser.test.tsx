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

it.each([
  // the heights of a page's rows, the one with the focus, and where a window of 300 px stops
  [[250, 250, 250, 250], 0, 0],
  [[250, 250, 250, 250], 1, 250],
  [[200, 200, 200, 80], 3, 400], // the last rows fill the screen together
  [[250, 250, 120], 2, 320], // alone, the last row would leave most of it empty
])('of rows with the heights %j, shows number %i from %i', (heights, focused, top) => {
  const rows = heights.map((height) => `<section style="height: ${height}px"><b></b></section>`);
  document.body.innerHTML = `<div style="height: 300px; overflow: auto"><div data-rows>${rows.join('')}</div></div>`;
  const view = document.body.firstElementChild!;
  ensureVisible(view.querySelectorAll('b')[focused]!, { alignment: 0.3, durationMs: 0 });
  expect([view.scrollTop, view.hasAttribute('data-cuts-top')]).toEqual([top, top > 0]);
});

it('brings the row of a focused cell to the top, and the first one below the head', () => {
  const cells = [0, 220, 440, 660, 880].map(
    (top) => `<i data-cell style="position: absolute; top: ${top}px; height: 200px"><b></b></i>`,
  );
  document.body.innerHTML = `
    <div style="height: 300px; overflow: auto; position: relative">
      <div style="height: 60px"></div>
      <div style="height: 1100px; position: relative">${cells.join('')}</div>
    </div>`;
  const view = document.body.firstElementChild!;
  const stops = [...view.querySelectorAll('b')].map((cell) => {
    ensureVisible(cell, { alignment: 0.3, durationMs: 0 });
    return view.scrollTop;
  });
  expect(stops).toEqual([0, 256, 476, 696, 860]);
});

it('shows a grid from its heading on if what stands above is as high as the screen', () => {
  document.body.innerHTML = `
    <div style="height: 300px; overflow: auto; position: relative">
      <div data-rows>
        <section style="height: 200px"></section><section style="height: 150px"><b></b></section>
        <h2 style="height: 40px; margin: 30px 0 0"></h2>
      </div>
      <div style="height: 900px; position: relative">
        <i data-cell style="position: absolute; top: 0; height: 200px"><b></b></i>
      </div>
    </div>`;
  const view = document.body.firstElementChild!;
  const stops = [...view.querySelectorAll('b')].map((target) => {
    ensureVisible(target, { alignment: 0.3, durationMs: 0 });
    return view.scrollTop;
  });
  expect(stops).toEqual([200, 350]);
});
