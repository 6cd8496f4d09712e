/*
 * Builds the SVG content for posters, backdrops and episode stills, without the outer svg element.
 * drawScene derives palette, stars and moon from the title's index, its kind and the episode, then
 * paints from back to front: sky, stars, glow, moon, ground and the motif on top. The ground
 * functions share one Ground record, whose seeded function gives them their variation. Features
 * that should vary separately need salts that do not overlap.
 */
import { pick, type Title } from '../world.ts';
import { drawCompanion, type GroundName, motifOf } from './motifs.ts';

/** Sky above, sky below, light, land: colours that go together. */
const PALETTES = [
  ['#1b1147', '#e2557a', '#ffd08a', '#150b2e'],
  ['#06283d', '#47b5ff', '#dff6ff', '#04141f'],
  ['#3a0f12', '#e8702a', '#ffe29a', '#1d0708'],
  ['#0b2b26', '#5aa88a', '#f1f6d2', '#06201b'],
  ['#1f1b3a', '#7a5cc7', '#f3c6ff', '#0f0c22'],
  ['#132a13', '#90a955', '#ecf39e', '#0a170a'],
  ['#22223b', '#9a8c98', '#f2e9e4', '#13131f'],
  ['#03045e', '#00b4d8', '#caf0f8', '#02023a'],
  ['#4a0d2b', '#f08a9b', '#ffe5d9', '#22051a'],
  ['#2b1d0e', '#c98b3d', '#fff1c9', '#171008'],
] as const;

/**
 * What the title names, under a sky of its own: the same for its poster and its backdrop. Each episode has
 * another sky. Neighbours in the lists have other colours, and few have a moon.
 */
export function drawScene(title: Title, width: number, height: number, episode?: number) {
  // The kind is part of the seed, so film 5 and series 5 differ. An episode of 0 counts as none.
  const about = [title.index, title.kind === 'tv' ? 1 : 0, ...(episode ? [episode] : [])];
  const seeded = (size: number, salt: number) => pick(size, ...about, salt);
  // The subjects return after 20 titles, in other colours.
  const colours = title.index * 3 + Math.floor(title.index / 20) * 4 + (episode ?? 0) * 7;
  const [high, low, light, land] = PALETTES[colours % PALETTES.length]!;
  const motif = motifOf(title);
  const isWide = width > height;
  // Beside the texts of a hero, and above the name on a poster.
  const [x, y] = [width * (isWide ? 0.68 : 0.5), height * (isWide ? 0.45 : 0.36)];
  // Scales the motif, which is drawn around the point 0,0, to the shorter side. A poster 600 wide
  // gives about 2.07, and the glow of 190 units then reaches about 393 pixels.
  const size = Math.min(width, height) / (isWide ? 330 : 290);
  const moon = { x: width * (isWide ? 0.3 : 0.2), y: height * 0.2, radius: Math.min(width, height) * 0.07 };
  // One in four, and only where the motif has a ground.
  const hasMoon = motif.ground && seeded(4, 45) === 0;
  const ground = motif.ground && GROUNDS[motif.ground];
  // The gradient ids hold for the whole SVG document, so whatever is drawn around the scene has to
  // use others, as the poster does with "shade".
  return `<defs>
      <linearGradient id="sky" x2="0" y2="1"><stop stop-color="${high}"/><stop offset=".75" stop-color="${low}"/><stop offset="1" stop-color="${light}"/></linearGradient>
      <radialGradient id="glow"><stop stop-color="${light}" stop-opacity=".6"/><stop offset="1" stop-color="${light}" stop-opacity="0"/></radialGradient>
    </defs>
    <rect width="${width}" height="${height}" fill="url(#sky)"/>
    ${drawStars(width, height, light, seeded)}
    <circle cx="${x}" cy="${y}" r="${size * 190}" fill="url(#glow)"/>
    ${hasMoon ? `<circle cx="${moon.x}" cy="${moon.y}" r="${moon.radius}" fill="${light}"/>` : ''}
    ${ground?.({ width, height, light, land, sun: x, seeded }) ?? ''}
    <g transform="translate(${x},${y}) scale(${size})">${drawCompanion(title, motif, { light, low, land })}${motif.draw({ light, low, land })}</g>`;
}

interface Ground {
  width: number;
  height: number;
  light: string;
  land: string;
  sun: number;
  seeded: (size: number, salt: number) => number;
}

function drawStars(width: number, height: number, light: string, seeded: Ground['seeded']) {
  const stars = Array.from({ length: 70 }, (_, n) => {
    // Dividing by 2000 keeps the stars in the upper half. The salts of x, y and radius lie 100
    // apart, which leaves room for the 70 stars.
    const [x, y] = [(width * seeded(1000, 100 + n)) / 1000, (height * seeded(1000, 200 + n)) / 2000];
    return `<circle cx="${x}" cy="${y}" r="${0.6 + seeded(15, 300 + n) / 10}"/>`;
  });
  return `<g fill="${light}" opacity=".55">${stars.join('')}</g>`;
}

/** A line of hills from the left edge to the right, closed along the ground. */
function ridge({ width, height, seeded }: Ground, top: number, rise: number, salt: number) {
  const steps = 9;
  const points = Array.from({ length: steps + 1 }, (_, n) => {
    // A top of 0.62 with a rise of 0.2 puts points between 0.62 and about 0.42 of the height. Ten
    // salts are used, so ridges in one picture need starts at least 10 apart.
    return [(width * n) / steps, height * (top - (rise * seeded(100, salt + n)) / 100)] as const;
  });
  const curve = points.slice(1).map(([x, y], n) => {
    // The first point was sliced off, so place n in the full list is the point before this one.
    const [beforeX, beforeY] = points[n]!;
    // Both handles sit halfway across, level with their own ends. The curve is flat at each point,
    // and the pieces join without a kink.
    const middle = (beforeX + x) / 2;
    return `C${middle},${beforeY} ${middle},${y} ${x},${y}`;
  });
  return `M0,${points[0]![1]}${curve.join('')}V${height}H0Z`;
}

function drawHills(ground: Ground) {
  // From the farthest ridge to the nearest: each is lower, flatter and more opaque, and covers the
  // foot of the one before.
  return [0.62, 0.74, 0.88]
    .map((top, n) => {
      const opacity = [0.45, 0.7, 1][n];
      return `<path d="${ridge(ground, top, 0.2 - n * 0.04, 400 + n * 20)}" fill="${ground.land}" opacity="${opacity}"/>`;
    })
    .join('');
}

function drawCity(ground: Ground) {
  const { width, height, light, land, seeded } = ground;
  const towers: string[] = [];
  // Towers are 4 to 10 percent of the width and follow each other until the right edge is reached,
  // so their number varies. At most about 25 fit, which keeps the salts for width and height
  // apart.
  for (let [x, n] = [0, 0]; x < width; n++) {
    const [wide, high] = [
      width * (0.04 + seeded(7, 500 + n) / 100),
      height * (0.14 + seeded(30, 550 + n) / 100),
    ];
    const top = height * 0.92 - high;
    // The extra pixel hides seams between neighbours. The tower runs on past the lower edge of the
    // picture, which cuts it off.
    towers.push(`<rect x="${x}" y="${top}" width="${wide + 1}" height="${height}" fill="${land}"/>`);
    for (let window = 0; window < 14; window++) {
      // Of the 14 windows, in two columns and seven rows, about one in three is lit.
      if (seeded(3, 600 + n * 14 + window) > 0) continue;
      const [column, row] = [window % 2, Math.floor(window / 2)];
      const [left, down] = [x + wide * (0.22 + column * 0.36), top + 12 + (row * high) / 8];
      towers.push(
        `<rect x="${left}" y="${down}" width="${wide * 0.16}" height="${wide * 0.2}" fill="${light}" opacity=".8"/>`,
      );
    }
    x += wide;
  }
  return `<path d="${ridge(ground, 0.66, 0.14, 480)}" fill="${land}" opacity=".45"/>${towers.join('')}`;
}

function drawSea(ground: Ground) {
  const { width, height, light, land, sun, seeded } = ground;
  const waves = Array.from({ length: 26 }, (_, n) => {
    const y = height * (0.68 + n * 0.012);
    const half = width * (0.05 + n * 0.006) * (0.5 + seeded(100, 700 + n) / 100);
    // Glints stay within 6 percent of the width from the light's centre and tend to widen
    // downwards, like its reflection on water.
    const x = sun + (seeded(100, 730 + n) - 50) * width * 0.0012;
    return `<rect x="${x - half}" y="${y}" width="${half * 2}" height="${height * 0.004}" rx="2"/>`;
  });
  // The water starts just above the base of the far ridge and is painted over it, which hides the
  // ridge's foot.
  return `<path d="${ridge(ground, 0.68, 0.12, 760)}" fill="${land}" opacity=".6"/>
    <rect y="${height * 0.67}" width="${width}" height="${height}" fill="${land}" opacity=".93"/>
    <g fill="${light}" opacity=".65">${waves.join('')}</g>`;
}

function drawForest(ground: Ground) {
  const { width, height, land, seeded } = ground;
  const rows = [0.78, 0.9].map((base, row) => {
    const trees = Array.from({ length: 26 }, (_, n) => {
      // The second row is shifted by half a gap, so its trees stand between those behind. 26 trees
      // at 25 gaps reach both edges.
      const [x, high] = [
        (width * (n + row * 0.5)) / 25,
        height * (0.1 + seeded(14, 800 + row * 40 + n) / 100),
      ];
      const [half, foot] = [high * 0.24, height * base];
      return `<path d="M${x},${foot - high}l${half},${high}h${-half * 2}z"/>`;
    });
    // The strip starts 2 pixels above the feet of the trees, so that no gap shows between them and
    // the ground.
    return `<g fill="${land}" opacity="${row ? 1 : 0.6}">${trees.join('')}<rect y="${height * base - 2}" width="${width}" height="${height}"/></g>`;
  });
  return `<path d="${ridge(ground, 0.66, 0.22, 780)}" fill="${land}" opacity=".4"/>${rows.join('')}`;
}

/**
 * The type demands an entry for each ground name, so a new name will not pass the type check
 * without its function.
 */
const GROUNDS: Record<GroundName, (ground: Ground) => string> = {
  hills: drawHills,
  city: drawCity,
  sea: drawSea,
  forest: drawForest,
};
