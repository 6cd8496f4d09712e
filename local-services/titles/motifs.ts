/*
 * Draws the central picture of a title as SVG markup, in three colours that the caller supplies.
 * `motifOf` finds the subject with which the English name begins and maps its position to an entry
 * of `MOTIFS`, whose `draw` returns shapes around 0,0. `drawCompanion` takes that motif and may
 * add a small second one beside it at sea. Later shapes cover earlier ones, so the order within
 * each string matters. Nothing here keeps state, and equal input gives equal markup.
 */
import { SUBJECTS } from '../words.ts';
import type { Title } from '../world.ts';

/**
 * The values go into attributes unescaped, so they must be SVG colours without quotation marks.
 */
export interface Colours {
  /** Of whatever shines. */
  light: string;
  /** Of the lower sky, for what is neither bright nor dark. */
  low: string;
  /** Of silhouettes. */
  land: string;
}
/**
 * A motif without one of these does not depend on a landscape. In this module only 'sea' has an
 * effect: it admits a companion.
 */
export type GroundName = 'hills' | 'city' | 'sea' | 'forest';

interface Motif {
  /** What stands somewhere, rather than filling the picture. */
  readonly ground?: GroundName;
  /** Drawn around 0,0, some 200 wide and high. What reaches further down stands on the ground. */
  readonly draw: (colours: Colours) => string;
}

/**
 * A head that looks to the right, with the tip of the nose at 80,8. The neck ends at y 150, below
 * the top of `SHOULDERS` at 128, so the two overlap when joined in one path. Both outlines run
 * clockwise; if one were reversed, the default fill rule would cut a hole where they overlap.
 */
const PROFILE =
  'M-46,150C-42,110 -36,92 -44,70C-84,36 -88,-38 -52,-74C-22,-104 42,-100 56,-62C62,-46 56,-34 62,-22L80,8Q80,16 66,17L69,28L62,34L68,41Q64,48 64,56Q62,74 38,72Q18,72 20,92Q20,120 30,150z';
const SHOULDERS = 'M-150,260Q-140,130 -46,128H26Q110,140 130,260z';
/**
 * The fill comes from the surrounding group. At size 1 the feet are at y 140, at size 1.2 at y
 * 146, so larger people also stand lower and seem nearer.
 */
const person = (x: number, size: number) =>
  `<g transform="translate(${x},110) scale(${size})"><circle cy="-118" r="16"/><path d="M-26,-92Q0,-106 26,-92L20,-36L16,30H4L0,-24L-4,30H-16L-20,-36z"/></g>`;
/**
 * Two stroked circles make a wheel, coloured by the stroke of the surrounding group. The inner one
 * covers 0.5 to 0.94 of the radius and the toothed one 0.87 to 1.13, so the teeth overlap the body
 * and the middle stays open.
 */
const gear = (x: number, y: number, radius: number) => {
  // A single dash value serves for the gap as well, so a twentieth of the circumference gives ten
  // teeth and ten gaps that close evenly. Radius 50 makes each about 15.7 long.
  const tooth = (2 * Math.PI * radius) / 20;
  return `<g transform="translate(${x},${y})" fill="none"><circle r="${radius * 0.72}" stroke-width="${radius * 0.44}"/><circle r="${radius}" stroke-width="${radius * 0.26}" stroke-dasharray="${tooth}"/></g>`;
};

/**
 * `y` is the top of the board on which the books stand. `row` shifts the sequences so that
 * neighbouring shelves differ, and remainders instead of random numbers keep the drawing the same
 * each time.
 */
function shelf({ light, low, land }: Colours, y: number, row: number) {
  const books = Array.from({ length: 46 }, (_, n) => {
    // Heights run from 74 to 106 and widths from 17 to 23, less than the 26 from one book to the
    // next, so books never overlap. Book 3 of row 1 is 82 high and 20 wide.
    const [height, width] = [74 + ((n * 7 + row * 5) % 5) * 8, 17 + ((n + row) % 3) * 3];
    // Colour and width change in step: `light` books are 17 wide, `land` books 20 and `low` books
    // 23. Opacity follows a cycle of four and breaks up that pattern.
    const [colour, opacity] = [[light, low, land][(n * 5 + row * 2) % 3], 0.55 + ((n + row) % 4) * 0.12];
    return `<rect x="${n * 26 - 598}" y="${y - height}" width="${width}" height="${height}" fill="${colour}" opacity="${opacity}"/>`;
  });
  return `${books.join('')}<rect x="-900" y="${y}" width="1800" height="10" fill="${land}"/>`;
}

/**
 * `x` and `y` mark the point from which the lantern hangs; its body is centred 34 below. The glow
 * comes first so that it lies behind, and the two caps come last to cover the ends of the body.
 */
function lantern(x: number, y: number, colour: string, { light, land }: Colours) {
  return `<circle cx="${x}" cy="${y + 34}" r="44" fill="${light}" opacity=".25"/><ellipse cx="${x}" cy="${y + 34}" rx="21" ry="27" fill="${colour}"/>
    <path d="M${x - 9},${y + 5}h18v5h-18zM${x - 9},${y + 58}h18v5h-18z" fill="${land}"/>`;
}

/**
 * Only the right eye is drawn, from x 16 to 92, and the left is its mirror image. The scaling
 * applies before the shift, so `x` and `y` are the point between the eyes at any size.
 */
function pairOfEyes([x, y, size]: readonly number[], { light, land }: Colours) {
  const eye = `<path d="M16,12Q40,-26 92,-26Q70,18 16,12z" fill="${light}"/><ellipse cx="56" cy="-7" rx="6" ry="15" fill="${land}"/>`;
  return `<g transform="translate(${x},${y}) scale(${size})">${eye}<g transform="scale(-1,1)">${eye}</g></g>`;
}

/**
 * `satisfies` checks the entries but keeps their exact names, which lets the compiler reject a
 * misspelt motif in `OF_SUBJECTS`.
 */
const MOTIFS = {
  lighthouse: {
    ground: 'sea',
    // Both beams start at 0,-78, the middle of the lamp room, and are painted first so that the
    // tower stands in front of them.
    draw: ({
      light,
      land,
    }) => `<path d="M0,-78L900,-290V134zM0,-78L-900,-290V134z" fill="${light}" opacity=".35"/>
      <path d="M-15,-66h30l14,260h-58z" fill="${land}"/><path d="M-18,-24h36l2,34h-40zM-22,48h44l2,34h-48z" fill="${light}" opacity=".85"/>
      <rect x="-12" y="-90" width="24" height="24" fill="${light}"/><path d="M-19,-90h38L0,-110zM-22,-68h44v7h-44z" fill="${land}"/>`,
  },
  window: {
    // The dark wall must come first, as it would hide the windows. The bars of the lit window
    // follow the figure, which therefore stands behind the glass.
    draw: ({
      light,
      low,
      land,
    }) => `<rect x="-900" y="-700" width="1800" height="1400" fill="${land}" opacity=".9"/>
      <path d="M-230,-150h70v100h-70zM160,-150h70v100h-70zM-230,60h70v100h-70zM160,60h70v100h-70z" fill="${low}" opacity=".22"/>
      <rect x="-66" y="-100" width="132" height="190" fill="${light}"/>
      <g fill="${land}"><circle cx="14" cy="-8" r="21"/><path d="M-28,90Q-26,20 14,18Q56,20 58,90z"/><path d="M-3,-100h6V90h-6zM-66,-40h132v5h-132zM-80,90h160v12h-160z"/></g>`,
  },
  letter: {
    // The shadow is the envelope's own rectangle moved by 6,12. Changing the size of one means
    // changing the other.
    draw: ({
      light,
      low,
      land,
    }) => `<g transform="rotate(-9)"><path d="M-104,-58h220v142h-220z" fill="${land}" opacity=".5"/><path d="M-110,-70h220v142h-220z" fill="${light}"/>
      <path d="M-110,-70L0,22L110,-70M-110,72L-26,0M110,72L26,0" fill="none" stroke="${land}" stroke-width="4" opacity=".55"/><circle cy="20" r="20" fill="${low}"/><circle cy="20" r="12" fill="${land}" opacity=".4"/></g>`,
  },
  rings: {
    // The last arc repeats a piece of the left ring on top of the right one. The left ring thus
    // passes over at the upper crossing and under at the lower one, which links them.
    draw: ({
      light,
      low,
    }) => `<g fill="none" stroke-width="17"><circle cx="-40" cy="10" r="66" stroke="${light}"/><circle cx="40" cy="10" r="66" stroke="${low}"/>
      <circle cx="40" cy="10" r="66" stroke="${light}" opacity=".55"/><path d="M-5,-46A66,66 0 0 1 26,10" stroke="${light}"/></g><path d="M18,-92L40,-60L62,-92L50,-106H30z" fill="${light}"/>`,
  },
  tree: {
    ground: 'hills',
    draw: ({
      land,
    }) => `<g fill="${land}"><path d="M-12,200Q2,80 -8,0h22Q12,90 28,200z"/><circle cx="-50" cy="-18" r="48"/><circle cx="6" cy="-60" r="58"/><circle cx="62" cy="-16" r="46"/><circle cx="8" cy="-4" r="46"/></g>
      <path d="M66,10V110M92,10V110" stroke="${land}" stroke-width="2.5"/><path d="M60,108h38v6h-38z" fill="${land}"/>`,
  },
  profile: {
    draw: ({ light, land }) =>
      `<circle r="118" fill="${light}" opacity=".8"/><path d="${PROFILE}${SHOULDERS}" fill="${land}"/>`,
  },
  hat: {
    ground: 'city',
    draw: ({ land }) =>
      `<path d="${PROFILE}${SHOULDERS}" fill="${land}"/><path d="M-104,-50Q0,-76 118,-40Q60,-58 56,-66Q52,-130 6,-118Q-40,-136 -54,-66z" fill="${land}"/>`,
  },
  twoFaces: {
    // The second head is mirrored by its negative scale. The tips of the noses end near x -16 and
    // 22, so the faces look at each other across a narrow gap.
    draw: ({ light, land }) => `<circle cy="-10" r="150" fill="${light}" opacity=".45"/>
      <g fill="${land}"><path transform="translate(-92) scale(.95)" d="${PROFILE}${SHOULDERS}"/><path transform="translate(92,16) scale(-.88,.88)" d="${PROFILE}${SHOULDERS}"/></g>`,
  },
  train: {
    ground: 'hills',
    // The rails run on to y 420, far below the engine. The beams come last and start at the
    // centres of the two lamps, so they fall across the rails.
    draw: ({
      light,
      land,
    }) => `<path d="M-20,80L-120,420H-90L0,90L90,420H120L20,80z" fill="${land}"/><path d="M-62,110V-40Q-58,-90 0,-90Q58,-90 62,-40V110z" fill="${land}"/>
      <path d="M-44,-18V-44Q-36,-66 -5,-68V-18zM44,-18V-44Q36,-66 5,-68V-18z" fill="${light}" opacity=".75"/><g fill="${light}"><circle cx="-36" cy="52" r="13"/><circle cx="36" cy="52" r="13"/></g>
      <path d="M-36,52L-230,300H60zM36,52L230,300H-60z" fill="${light}" opacity=".2"/>`,
  },
  island: {
    ground: 'sea',
    // One palm leaf is drawn five times. It is turned around its own root and only then moved to
    // 0,-64, the top of the trunk; the opposite order would scatter the leaves.
    draw: ({
      land,
    }) => `<g fill="${land}"><path d="M-130,120Q-60,40 0,64Q70,30 140,120z"/><path d="M6,70Q22,0 -4,-62l9,-3Q36,0 20,72z"/>
      ${[-150, -105, -60, -15, 25].map((turn) => `<path transform="translate(0,-64) rotate(${turn})" d="M0,0Q40,-26 84,6Q40,-6 0,0z"/>`).join('')}</g>`,
  },
  clock: {
    // The dashes are the hour marks: 5 + 36.9 is 41.9, a twelfth of the circumference at radius
    // 80. The offset of half a dash centres the first mark on three o'clock, where the outline of
    // a circle begins.
    draw: ({
      light,
      land,
    }) => `<circle r="108" fill="${land}"/><circle r="94" fill="${light}"/><circle r="80" fill="none" stroke="${land}" stroke-width="14" stroke-dasharray="5 36.9" stroke-dashoffset="2.5"/>
      <path d="M0,0L-36,-42M0,0L14,-70" stroke="${land}" stroke-width="8" stroke-linecap="round"/><circle r="8" fill="${land}"/>`,
  },
  gears: {
    // The wheels stay apart: the centres of the two large ones are about 152 from each other, and
    // with teeth they reach about 145 together.
    draw: ({ land, light }) =>
      `<g stroke="${land}">${gear(-50, 24, 78)}${gear(82, -52, 50)}</g><g stroke="${light}" opacity=".75">${gear(70, 84, 34)}</g>`,
  },
  figures: {
    ground: 'city',
    // The shadows widen downwards from the feet, as if the light stood behind the group. The x
    // positions of shadows and people are written separately and have to be moved together.
    draw: ({
      land,
      light,
    }) => `<path d="M-64,130L-150,420H-60L-40,130zM0,130L-20,420H70L24,130zM70,130L130,420H230L94,130z" fill="${land}" opacity=".4"/>
      <ellipse cx="6" cy="40" rx="190" ry="120" fill="${light}" opacity=".35"/><g fill="${land}">${person(-56, 1)}${person(8, 1.2)}${person(74, 0.95)}</g>`,
  },
  compass: {
    // The last path darkens one half of each main point, which makes the flat star look folded.
    draw: ({
      light,
      low,
      land,
    }) => `<circle r="108" fill="${land}" opacity=".85"/><circle r="96" fill="none" stroke="${light}" stroke-width="2.5"/>
      <path d="M0,0L40,-40L0,-20L-40,-40zM0,0L40,40L0,20L-40,40z" fill="${low}"/><path d="M0,-90L15,-15L90,0L15,15L0,90L-15,15L-90,0L-15,-15z" fill="${light}"/><path d="M0,-90V0L15,-15zM0,90V0L-15,15zM90,0H0L15,15zM-90,0H0L-15,-15z" fill="${land}" opacity=".45"/>`,
  },
  crown: {
    draw: ({
      light,
      low,
      land,
    }) => `<path d="M-96,76L-112,-46L-52,10L0,-86L52,10L112,-46L96,76z" fill="${light}"/><path d="M-94,50h188v34h-188z" fill="${low}"/>
      <g fill="${light}"><circle cx="-112" cy="-54" r="11"/><circle cy="-96" r="13"/><circle cx="112" cy="-54" r="11"/></g><g fill="${land}"><circle cx="-52" cy="67" r="8"/><circle cy="67" r="10"/><circle cx="52" cy="67" r="8"/></g>`,
  },
  bridge: {
    ground: 'sea',
    // The hangers follow a parabola. For n = 10 it gives x 0 and y -2, next to the lowest point of
    // the cable at -3. They end at y 64, inside the deck that is painted over them from 60 to 72.
    draw: ({
      land,
    }) => `<g fill="none" stroke="${land}"><path d="M-900,40Q-420,60 -110,-96Q0,90 110,-96Q420,60 900,40" stroke-width="5"/>
      <path d="${Array.from({ length: 21 }, (_, n) => `M${-100 + n * 10},${-96 + 94 * (1 - ((n - 10) / 10) ** 2)}V64`).join('')}" stroke-width="1.6"/></g>
      <path d="M-900,60h1800v12h-1800zM-118,-104h16V220h-16zM102,-104h16V220h-16z" fill="${land}"/>`,
  },
  boat: {
    ground: 'sea',
    draw: ({ light, land }) =>
      `<path d="M-6,-106V52H-82z" fill="${light}" opacity=".9"/><path d="M6,-92V52H66z" fill="${light}" opacity=".65"/><path d="M-3,-114h5V70h-5zM-98,62H98Q84,112 46,116H-50Q-84,112 -98,62z" fill="${land}"/>`,
  },
  record: {
    // The two faint wedges are reflections that meet in the centre, where the label painted
    // afterwards hides their tips.
    draw: ({
      light,
      low,
      land,
    }) => `<circle r="112" fill="${land}"/><g fill="none" stroke="${light}" opacity=".25"><circle r="100"/><circle r="88"/><circle r="76"/><circle r="64"/><circle r="52"/></g>
      <path d="M0,0L-78,-80A112,112 0 0 1 -40,-104zM0,0L78,80A112,112 0 0 1 40,104z" fill="${light}" opacity=".14"/><circle r="38" fill="${low}"/><circle r="5" fill="${light}"/>
      <path d="M150,-120L128,10L70,50" fill="none" stroke="${light}" stroke-width="7" stroke-linejoin="round"/>`,
  },
  eyes: {
    ground: 'forest',
    // Takes the colours whole because it passes them on. The large pair sits in the middle, and
    // the smaller ones at its sides lie lower.
    draw: (
      colours,
    ) => `<rect x="-900" y="-700" width="1800" height="1400" fill="${colours.land}" opacity=".72"/>
      ${[
        [0, 0, 1],
        [-150, 44, 0.5],
        [160, 62, 0.42],
      ]
        .map((place) => pairOfEyes(place, colours))
        .join('')}`,
  },
  dragon: {
    draw: ({
      light,
      low,
      land,
    }) => `<rect x="-900" y="-700" width="1800" height="1400" fill="${land}" opacity=".55"/><path d="M-150,20Q-40,-112 150,-50Q70,84 -150,20z" fill="${light}"/>
      <circle cx="6" cy="-14" r="52" fill="${low}"/><path d="M6,-66Q24,-14 6,38Q-12,-14 6,-66z" fill="${land}"/><path d="M-170,6Q-40,-150 172,-70M-150,40Q60,122 164,-40" fill="none" stroke="${land}" stroke-width="16"/>`,
  },
  books: {
    // The shelves are 140 apart. The tallest book takes 106 and the board above it 10, which
    // leaves at least 24 free.
    draw: (
      colours,
    ) => `<rect x="-900" y="-700" width="1800" height="1400" fill="${colours.land}" opacity=".8"/>
      ${[-150, -10, 130].map((y, row) => shelf(colours, y, row)).join('')}`,
  },
  plane: {
    ground: 'hills',
    draw: ({
      light,
      land,
    }) => `<path d="M-330,150Q-190,120 -70,22" fill="none" stroke="${light}" stroke-width="6" stroke-dasharray="16 14"/>
      <path d="M-84,6L126,-84L34,82L-2,30z" fill="${light}"/><path d="M126,-84L-2,30L2,84L24,62z" fill="${land}" opacity=".55"/>`,
  },
  storm: {
    ground: 'sea',
    // The lightning is painted before the cloud, which hides its upper end.
    draw: ({ light, land }) => `<path d="M16,-20L-44,62H-8L-30,150L52,44H12L40,-20z" fill="${light}"/>
      <g fill="${land}"><circle cx="-80" cy="-50" r="52"/><circle cx="-10" cy="-82" r="66"/><circle cx="74" cy="-56" r="56"/><path d="M-130,-46h258v48h-230z"/></g>`,
  },
  scales: {
    // The beam rises by 20 from left to right and the right pan hangs 20 higher, at 14 instead of
    // 34, so the cords on both sides are equally long.
    draw: ({
      light,
    }) => `<g fill="${light}"><path d="M-5,-96h10V100h-10zM-50,100h100v12h-100zM-100,-66L100,-86v8L-100,-58z"/><circle cy="-98" r="11"/><path d="M-146,34h92q-12,38 -46,38t-46,-38zM54,14h92q-12,38 -46,38t-46,-38z"/></g>
      <path d="M-100,-60L-142,34M-100,-60L-58,34M100,-80L58,14M100,-80L142,14" stroke="${light}" stroke-width="2.5"/>`,
  },
  peak: {
    ground: 'hills',
    draw: ({ light, land }) =>
      `<path d="M-260,240L-20,-84L14,-50L60,-6L230,240z" fill="${land}"/><path d="M-20,-84L14,-50L60,-6L28,2L10,26L-14,-2L-44,24L-62,-28z" fill="${light}" opacity=".9"/><path d="M-22,-84V-132h4V-84zM-18,-132L26,-118L-18,-104z" fill="${light}"/>`,
  },
  lanterns: {
    ground: 'city',
    // The heights sink to -16 where the cord sags and rise to -58 at its middle. Seven lanterns 90
    // apart run from x -270 to 270, with the colours alternating.
    draw: (
      colours,
    ) => `<path d="M-400,-120Q-200,20 0,-60Q200,20 400,-120" fill="none" stroke="${colours.land}" stroke-width="4"/>
      ${[-36, -16, -30, -58, -30, -16, -36].map((y, n) => lantern(n * 90 - 270, y, n % 2 ? colours.light : colours.low, colours)).join('')}`,
  },
  needle: {
    // The thread is one path painted twice, wide and then narrow, to give it a shine. Both copies
    // must stay identical.
    draw: ({
      light,
      low,
    }) => `<path d="M-96,104L78,-92Q92,-104 98,-96Q104,-88 90,-78L-96,104z" fill="${light}"/><path d="M84,-84Q180,-150 150,-20T20,10T-60,-60T-170,-10T-150,130" fill="none" stroke="${low}" stroke-width="6"/>
      <path d="M84,-84Q180,-150 150,-20T20,10T-60,-60T-170,-10T-150,130" fill="none" stroke="${light}" stroke-width="2" opacity=".6"/>`,
  },
  planet: {
    ground: 'hills',
    // The upper half of the ring comes before the planet and the lower half after it, so the ring
    // seems to pass around.
    draw: ({
      light,
      low,
      land,
    }) => `<g transform="translate(10,-40) rotate(-18)" fill="none" stroke="${light}" stroke-width="9"><path d="M-124,0A124,26 0 0 1 124,0"/>
      <circle r="66" fill="${low}" stroke="none"/><path d="M0,-66A66,66 0 0 1 0,66A90,90 0 0 0 0,-66z" fill="${land}" stroke="none" opacity=".45"/><path d="M-124,0A124,26 0 0 0 124,0"/></g>
      <path d="M-140,150a62,62 0 0 1 124,0zM10,156a44,44 0 0 1 88,0z" fill="${light}" opacity=".6"/>`,
  },
} satisfies Record<string, Motif>;

/** What the titles are about, in the order of `SUBJECTS`. */
// biome-ignore format: ten in a line
const OF_SUBJECTS: readonly (keyof typeof MOTIFS)[] = [
  'lighthouse', 'window', 'letter', 'tree', 'profile', 'train', 'island', 'clock', 'rings', 'figures',
  'compass', 'figures', 'crown', 'tree', 'bridge', 'hat', 'boat', 'record', 'hat', 'eyes',
  'books', 'window', 'lighthouse', 'lanterns', 'plane', 'needle', 'bridge', 'profile', 'crown', 'peak',
  'profile', 'storm', 'needle', 'figures', 'lanterns', 'gears', 'twoFaces', 'scales', 'planet', 'dragon',
];

export function motifOf({ names }: Pick<Title, 'names'>): Motif {
  // The space after the subject demands a whole word, so a subject does not match a longer word
  // that merely begins with it. If several subjects match, the first in `SUBJECTS` wins.
  const subject = SUBJECTS.findIndex(({ en }) => names.en.startsWith(`${en} `));
  // No match gives -1, which finds no entry, so the lighthouse steps in. It does the same for a
  // subject beyond the end of `OF_SUBJECTS`, whose order must therefore follow `SUBJECTS`.
  return MOTIFS[OF_SUBJECTS[subject] ?? 'lighthouse'];
}

/** Something else at the same sea, by which the films of a collection differ. */
export function drawCompanion({ index }: Pick<Title, 'index'>, motif: Motif, colours: Colours) {
  // Adding a step for each 20 titles makes films 20 apart differ: indexes 1, 21, 41 and 61 give
  // boat, storm, island and nothing.
  const other = [null, MOTIFS.boat, MOTIFS.storm, MOTIFS.island][(index + Math.floor(index / 20)) % 4];
  // A motif is not paired with itself, and one away from the sea gets no companion. The caller
  // then receives an empty string that it can insert as it is.
  if (!other || other === motif || motif.ground !== 'sea') return '';
  // The storm goes up into the sky, the others down towards the water, all to the left of the main
  // motif.
  const place = other === MOTIFS.storm ? 'translate(-92,-50) scale(.5)' : 'translate(-96,76) scale(.4)';
  return `<g transform="${place}">${other.draw(colours)}</g>`;
}
