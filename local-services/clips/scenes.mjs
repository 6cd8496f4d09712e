// Each scene is drawn on 1280 × 720 for a moment between 0 and 1, and looks the same at both ends.
// The lowest 96 lines hold the time, and again while a channel or a long film is sent.

const turn = (moment, times = 1, from = 0) => Math.sin(2 * Math.PI * (moment * times + from));
/** Crosses the picture `times` in a clip and comes in again on the other side. */
const across = (moment, times, from, margin) =>
  ((moment * times + from + 10) % 1) * (1280 + 2 * margin) - margin;
const strip = '<rect y="624" width="1280" height="96" fill="#101820"/>';

const sky = (top, bottom) =>
  `<defs><linearGradient id="sky" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${top}"/>` +
  `<stop offset="1" stop-color="${bottom}"/></linearGradient></defs><rect width="1280" height="720" fill="url(#sky)"/>`;

/**
 * A still ridge: 33 points 40 apart span 0 to 1280. Since y grows downwards, a larger `height`
 * lies lower: `hill(470, 36, 0.4, …)` keeps its edge between 434 and 506. `from` shifts the curve,
 * in radians.
 */
const hill = (height, rise, from, colour) => {
  const tops = Array.from({ length: 33 }, (_, at) => `${at * 40},${height + rise * Math.sin(at / 5 + from)}`);
  return `<polygon points="0,720 ${tops.join(' ')} 1280,720" fill="${colour}"/>`;
};
/**
 * Reaches 90 × `size` to either side of its origin. The margin given to `across` must exceed that,
 * as 160 does for 117 at size 1.3, or the cloud would vanish and reappear in view.
 */
const cloud = (x, y, size, opacity) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="#fff" opacity="${opacity}">` +
  '<ellipse rx="90" ry="24"/><circle cx="-30" cy="-18" r="30"/><circle cx="22" cy="-26" r="40"/></g>';

function balloons(moment) {
  const balloon = (x, y, size, colour, light) =>
    `<g transform="translate(${x} ${y}) scale(${size})"><path d="M0-90C80-90 90 0 20 66H-20C-90 0-80-90 0-90" fill="${colour}"/>` +
    `<path d="M0-90C34-90 36 0 9 66H-9C-36 0-34-90 0-90" fill="${light}"/>` +
    '<path d="M-18 66L-12 96M18 66L12 96" stroke="#5b4636" stroke-width="3"/><rect x="-15" y="96" width="30" height="22" rx="5" fill="#8a5a38"/></g>';
  return [
    sky('#4aa8dd', '#d9f1f5'),
    cloud(across(moment, 1, 0.2, 160), 130, 1.2, 0.85),
    cloud(across(moment, 1, 0.7, 160), 240, 0.8, 0.65),
    hill(470, 36, 0.4, '#8cc7a1'),
    hill(540, 28, 2, '#5da97a'),
    hill(590, 16, 4.2, '#3b8260'),
    balloon(340 + 60 * turn(moment), 250 + 40 * turn(moment, 2), 1.35, '#e8505b', '#f9d56e'),
    balloon(820 + 40 * turn(moment, 1, 0.3), 190 + 30 * turn(moment, 1, 0.6), 0.9, '#14b1ab', '#f3ecc2'),
    balloon(1060 + 30 * turn(moment, 1, 0.8), 330 + 36 * turn(moment, 1, 0.1), 0.65, '#7f58af', '#e9b7f2'),
    strip,
  ].join('');
}

function bay(moment) {
  const waves = [0, 1, 2, 3].map((row) => {
    const points = Array.from({ length: 41 }, (_, at) => {
      // Eight points make one wave of 256 units, and each row shifts by two whole waves in a clip,
      // so both ends match. Odd rows run right, even ones left. The crest line of the last row
      // stays between 589 and 603, above the strip.
      const y = 452 + row * 48 + 7 * Math.sin(2 * Math.PI * (at / 8 + (row % 2 ? -2 : 2) * moment) + row);
      return `${at * 32},${y.toFixed(1)}`;
    });
    return `<polygon points="0,720 ${points.join(' ')} 1280,720" fill="${['#e9967a', '#b8627d', '#7c4a7d', '#493a6b'][row]}"/>`;
  });
  const boat =
    `<g transform="translate(${across(moment, 1, 0.35, 140)} ${508 + 6 * turn(moment, 4)}) rotate(${3 * turn(moment, 4, 0.2)})">` +
    '<path d="M-92 0H92L62 40H-66Z" fill="#2b2347"/><path d="M-4-8V-180L-84-8Z" fill="#fff4e0"/><path d="M6-8V-160L66-8Z" fill="#ffd9a0"/></g>';
  const gull = (x, y, from) => {
    const wing = 12 * turn(moment, 16, from);
    return `<path d="M${x - 26} ${y - wing}Q${x - 10} ${y - 12} ${x} ${y}Q${x + 10} ${y - 12} ${x + 26} ${y - wing}" fill="none" stroke="#4b2d4f" stroke-width="5"/>`;
  };
  // The boat comes between the second and third rows so that the nearer waves cover the foot of
  // its hull.
  return [
    sky('#35306b', '#ffb26b'),
    `<circle cx="820" cy="${372 + 26 * turn(moment)}" r="82" fill="#ffe3a3"/>`,
    cloud(across(moment, 1, 0.1, 160), 170, 1.3, 0.25),
    waves[0],
    waves[1],
    boat,
    waves[2],
    waves[3],
    gull(across(moment, 1, 0.6, 60), 160 + 20 * turn(moment, 2), 0),
    gull(across(moment, 1, 0.66, 60), 196 + 20 * turn(moment, 2, 0.2), 0.3),
    strip,
  ].join('');
}

function city(moment) {
  const houses = Array.from({ length: 14 }, (_, at) => {
    const height = 150 + ((at * 89) % 210);
    const windows = Array.from({ length: 12 }, (_, window) => {
      // Adding 3 to `window` adds 15 here, which leaves the remainder as it was, so one whole
      // column of each house is dark: the left one in house 0. Nothing depends on the moment, so
      // no window flickers.
      const isLit = (at * 7 + window * 5) % 3 > 0;
      const y = 560 - height + 22 + Math.floor(window / 3) * 34;
      return isLit && y < 520
        ? `<rect x="${at * 94 + 12 + (window % 3) * 22}" y="${y}" width="12" height="18" fill="#ffd27d"/>`
        : '';
    });
    return `<rect x="${at * 94}" y="${560 - height}" width="80" height="${height}" fill="${at % 2 ? '#23395d' : '#1c2e4c'}"/>${windows.join('')}`;
  });
  const stars = Array.from(
    { length: 26 },
    (_, at) => `<circle cx="${(at * 197) % 1280}" cy="${(at * 67) % 190}" r="2.5" fill="#cfe3ff"/>`,
  );
  // The front wagon starts at 0 and the others trail 172 apart, back to -516. The margin of 700 is
  // wider than that, so the train is out of view when `across` wraps.
  const wagons = [0, 1, 2, 3].map(
    (at) =>
      `<g transform="translate(${-at * 172} 0)"><rect width="164" height="50" rx="10" fill="${at ? '#e4572e' : '#f3a712'}"/>` +
      [14, 50, 86, 122]
        .map((x) => `<rect x="${x}" y="11" width="28" height="18" rx="3" fill="#fff1c9"/>`)
        .join('') +
      '</g>',
  );
  // The large circle travels from 200 to 1080 and does not return, so its two ends differ. Its
  // opacity hides the jump: 0 at moment 0, 0.5 at 1/24, full from 1/12, and the reverse at the
  // end.
  return [
    sky('#0b1533', '#41589a'),
    ...stars,
    `<circle cx="${200 + 880 * moment}" cy="${150 - 60 * turn(moment, 0.5)}" r="44" fill="#f5f0d8" opacity="${Math.min(1, 12 * moment, 12 * (1 - moment)).toFixed(2)}"/>`,
    ...houses,
    '<rect y="552" width="1280" height="80" fill="#16213a"/><rect y="606" width="1280" height="6" fill="#66738f"/>',
    `<g transform="translate(${across(moment, 2, 0.1, 700)} 556)">${wagons.join('')}</g>`,
    strip,
  ].join('');
}

export const SCENES = { balloons, bay, city };
