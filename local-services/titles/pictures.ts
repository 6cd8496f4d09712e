/*
 * Answers picture addresses with images it draws itself. A route reads numbers or words from the
 * address and gets a Drawing, SVG text with its own size, from a drawing function; send caps the
 * width, and draw has sharp turn the SVG into PNG or JPEG. With a folder, drawOnce looks there
 * first and stores what it had to draw. Rendering passes through two queues shared by the whole
 * process. Shapes and colours follow from the index, name or code asked for, which is what lets
 * answers be cached as unchanging for a year.
 */
import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Hono } from 'hono';
import sharp from 'sharp';
import { LANGUAGES, type Language } from '../words.ts';
import { birthdayOf, castOf, channel, film, PEOPLE, person, pick, series, type Title } from '../world.ts';
import { drawCrest, drawLeagueBadge } from './crests.ts';
import { ARABIC_FONT, escapeText, FONTS, LOGO_FONT, loadFonts, widthOfText } from './fonts.ts';
import { KNOWN_PICTURES } from './known_pictures.ts';
import { drawScene } from './scenes.ts';

/**
 * The whole object becomes part of the file name in the picture folder, so a change to a field or
 * to the SVG text leads to a new file.
 */
interface Drawing {
  svg: string;
  /** Of the drawing; the picture comes in the width asked for. */
  width: number;
  height: number;
  /** Cuts off the transparent margin. */
  isTrimmed?: boolean;
}
// The page keeps what it was sent, so the host need not. One thread per picture is enough.
sharp.cache(false);
sharp.concurrency(1);

const YEAR_SECONDS = 31_536_000;
/**
 * Wider requests are answered at this width. The cap comes before the file name is formed, so
 * w2000 and w3000 share one stored picture.
 */
const LARGEST_WIDTH = 1920;
/**
 * Font size at which logo lines are measured. The widest line keeps it, and narrower lines grow
 * from it.
 */
const LOGO_SIZE = 96;
/** Room for letters that reach beyond their line; what is left of it is cut off. */
const LOGO_MARGIN = 40;

/**
 * Pictures are drawn two at a time. Drawing takes the same four threads as reading files, and a new installation would
 * otherwise keep its own pages waiting behind hundreds of pictures.
 */
const queues = [Promise.resolve(), Promise.resolve()];
/**
 * Counts calls, and the remainder names the queue: jobs alternate between the two, however long
 * each queue is.
 */
let turn = 0;
function inTurn<Result>(work: () => Promise<Result>) {
  const queue = turn++ % queues.length;
  const result = queues[queue]!.then(work);
  // The queue keeps a promise that fulfils after success and failure alike. With the bare result
  // here, one failed drawing would make every later job in this queue fail without running. The
  // caller still gets the error through result.
  queues[queue] = result.then(
    () => {},
    () => {},
  );
  return result;
}

async function draw(drawing: Drawing, width: number, type: string): Promise<Buffer> {
  await loadFonts();
  // SVG is rendered at 72 dots per inch unless told otherwise, so the density is scaled to reach
  // the wanted width directly instead of enlarging pixels. A 600 wide poster asked for at 1200
  // gets 144. The lower bound is the smallest density sharp accepts.
  const density = Math.max(1, (72 * width) / drawing.width);
  const drawn = sharp(Buffer.from(drawing.svg), { density });
  // Trimming goes first, so the width counts for the letters of a logo and not for its margin. The
  // height follows in proportion.
  const picture = (drawing.isTrimmed ? drawn.trim() : drawn).resize({ width });
  // Sharp does no work until toBuffer is called, so that call has to be inside the function given
  // to the queue.
  return inTurn(() => (type === 'jpg' ? picture.jpeg({ quality: 82 }) : picture.png()).toBuffer());
}

/** Draws a picture only if no other start has left it in this folder. */
async function drawOnce(folder: string, ...wanted: Parameters<typeof draw>) {
  // The name is a hash of drawing, width and type in the order draw takes them. Changed drawing
  // code therefore misses the old files by itself.
  const path = join(folder, createHash('sha256').update(JSON.stringify(wanted)).digest('hex'));
  // A failed read of whatever kind counts as not drawn yet.
  const known = await readFile(path).catch(() => null);
  if (known) return known;
  const bytes = await draw(...wanted);
  await mkdir(folder, { recursive: true });
  // Another request, of this process or another, may be reading or drawing the same picture.
  const part = `${path}.${randomUUID()}`;
  await writeFile(part, bytes);
  // A rename within one folder swaps the name in one step, so readers find a whole picture or
  // none. When two requests draw the same one, the later rename replaces the earlier file.
  await rename(part, path);
  return bytes;
}

/**
 * Pictures of titles, people and channels, drawn when they are asked for: "/t/p/w500/f12p.jpg". `folder`
 * keeps them for later starts.
 */
export function pictureRoutes(folder?: string) {
  const send = async (drawing: Drawing, wantedWidth: number, type: string) => {
    const wanted = [drawing, Math.min(wantedWidth, LARGEST_WIDTH), type] as const;
    const bytes = await (folder ? drawOnce(folder, ...wanted) : draw(...wanted));
    return new Response(new Uint8Array(bytes), {
      headers: {
        'Content-Type': type === 'jpg' ? 'image/jpeg' : 'image/png',
        'Cache-Control': `public, max-age=${YEAR_SECONDS}, immutable`,
        'Access-Control-Allow-Origin': '*',
      },
    });
  };
  return (
    new Hono()
      .get('/t/p/:size/:name{[a-z]\\d{1,7}[a-z]{0,3}\\.(jpg|png)}', async (context) => {
        const { size, name } = context.req.param();
        // "f12pfr.jpg" gives kind "f", index "12", part "pfr" and type "jpg". The route pattern
        // has already demanded this shape, so the match cannot be null.
        const [, kind, index, part, type] = /^([a-z])(\d+)([a-z]*)\.(.+)$/.exec(name)!;
        const drawing = await drawPicture(kind!, Number(index), part!);
        if (!drawing) return context.notFound();
        // A size without a width, such as "original", makes widthOf return NaN, which falls
        // through to the drawing's own width. So does "w0".
        return send(drawing, widthOf(size) || drawing.width, type!);
      })
      // The poster of a film that this world does not know: its name on the scene of an invented one.
      .get('/t/p/:size/named/:index{\\d{1,7}}/:year{\\d{4}}/:name', (context) => {
        const { size, index, year, name } = context.req.param();
        // The index only chooses the scene. Name and year come from the address, and with no
        // language given the lines get Latin spacing.
        const drawing = drawPoster(film(Number(index)), name.replace(/\.jpg$/, ''), year);
        return send(drawing, widthOf(size) || drawing.width, 'jpg');
      })
      .get('/t/p/:size/:name{s\\d{1,7}e\\d{3,4}\\.jpg}', (context) => {
        const { size, name } = context.req.param();
        // "s3e102.jpg" gives 3 and 102. The first route does not take such names, as it allows no
        // digits after the second letter.
        const [index, episode] = name.match(/\d+/g)!.map(Number) as [number, number];
        const still = svg(1280, 720, drawScene(series(index), 1280, 720, episode));
        return send(still, widthOf(size) || still.width, 'jpg');
      })
      .get('/avatars/:name', (context) => {
        const name = context.req.param('name').replace(/\.png$/, '');
        return send(drawPerson(seedOf(name)), 256, 'png');
      })
      .get('/images/media/:kind{(?:team|league)}/badge/:name{[a-z0-9-]{1,80}\\.png}', (context) => {
        const { kind, name } = context.req.param();
        const file = name.replace('.png', '');
        // A file name not in the table supplies its own words: "red-star" becomes "red" and
        // "star".
        const words = (KNOWN_PICTURES[file] ?? file.replaceAll('-', ' ')).split(' ');
        return send(svg(200, 200, kind === 'team' ? drawCrest(words) : drawLeagueBadge(words)), 200, 'png');
      })
      .get('/images/media/player/thumb/:name{[a-z0-9]{1,80}\\.jpg}', (context) => {
        // Here the table must know the name, or the answer is 404. The face comes from the same
        // seed as under "/avatars", so one name has one face in both places.
        const name = KNOWN_PICTURES[context.req.param('name').replace('.jpg', '')];
        return name ? send(drawPerson(seedOf(name)), 400, 'jpg') : context.notFound();
      })
      .get('/flags/:code{[a-z]{2}\\.png}', (context) =>
        send(drawCountry(context.req.param('code').slice(0, 2)), 96, 'png'),
      )
  );
}

/**
 * "w500" gives 500; other forms give NaN, which callers replace by means of ||.
 */
const widthOf = (size: string) => Number(/^w(\d+)$/.exec(size)?.[1]);
/**
 * Turns a name into a number below 100,000. For "ab": 7 * 31 + 97 = 314, then 314 * 31 + 98 =
 * 9832. The remainder at each step keeps the sum exact for long names.
 */
const seedOf = (name: string) =>
  [...name].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 100_000, 7);

/**
 * Returns null for an unknown kind, part or language, which the route answers with 404.
 */
function drawPicture(kind: string, index: number, part: string): Drawing | Promise<Drawing> | null {
  // The range is tested before person is called. Indexes from PEOPLE upwards still get a face,
  // with the ordinary hair colours.
  if (kind === 'a' && !part)
    return drawPerson(index, index < PEOPLE && birthdayOf(person(index)) < GREY_IF_BORN_BEFORE);
  if (kind === 'c' && !part) return drawChannel(index);
  const title = kind === 'f' ? film(index) : kind === 's' ? series(index) : null;
  // The poster without text.
  if (title && part === 'pxx') return svg(600, 900, drawScene(title, 600, 900));
  // The first letter of the part picks the function; an empty part or another letter gives
  // undefined.
  const draw = { p: drawOwnPoster, b: drawBackdrop, l: drawLogo }[part.slice(0, 1)];
  // "lfr" is the French logo; "l" is the one in the original language.
  const language = LANGUAGES.find((code) => code === part.slice(1));
  // A part of one letter passes no language on, so the default parameter, the original language,
  // applies. Something like "pq" has a second letter that is no language and ends as null.
  return title && draw && (language || part.length === 1) ? draw(title, language) : null;
}

const svg = (width: number, height: number, content: string): Drawing => ({
  width,
  height,
  svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="${FONTS}">${content}</svg>`,
});

function drawOwnPoster(title: Title, language = title.originalLanguage) {
  const stars = castOf(title).slice(0, 3);
  const names = stars.map(({ person }) => person.name.toUpperCase()).join('   ');
  return drawPoster(title, title.names[language], String(title.year), names, language);
}

function drawPoster(scene: Title, name: string, year: string, stars = '', language?: Language) {
  const [width, height] = [600, 900];
  const lines = breakLines(name, 13);
  // Width is estimated from the letter count. Up to 9 letters keep size 92, 13 get about 68, and a
  // single word of 20 shrinks to 44. An empty name divides by zero, and the minimum still yields
  // 92.
  const size = Math.min(92, 880 / Math.max(...lines.map((line) => line.length)));
  const { step, below } = spacingOf(language, size);
  // Baseline of the bottom line; earlier lines stand whole steps above it. At size 92, Latin text
  // ends at 900 - 60 - 18.4 = 821.6, clear of the year at 870.
  const last = height - 60 - below;
  return svg(
    width,
    height,
    `${drawScene(scene, width, height)}
    <linearGradient id="shade" x2="0" y2="1"><stop offset=".45" stop-opacity="0"/><stop offset="1" stop-opacity=".85"/></linearGradient>
    <rect width="${width}" height="${height}" fill="url(#shade)"/>
    <g fill="#fff" text-anchor="middle">
      <text x="300" y="46" font-size="15" letter-spacing="2" opacity=".85">${escapeText(stars)}</text>
      ${lines.map((line, n) => `<text x="300" y="${last - (lines.length - 1 - n) * step}" font-size="${size}">${escapeText(line)}</text>`).join('')}
      <text x="300" y="${height - 30}" font-size="17" letter-spacing="6" opacity=".75">${year}</text>
    </g>`,
  );
}

const drawBackdrop = (title: Title) => svg(1920, 1080, drawScene(title, 1920, 1080));

/** Each line is as wide as the widest, as on real logos. */
async function drawLogo(title: Title, language = title.originalLanguage) {
  const isArabic = language === 'ar';
  const name = isArabic ? title.names.ar : title.names[language].toUpperCase();
  const lineCount = breakLines(name, 18).length;
  // Looks for the narrowest limit that needs no extra line, which evens out the lines. "THE LAST
  // LONG NIGHT" breaks after "LONG" at 18, but the limit sinks to 10 and gives "THE LAST" and
  // "LONG NIGHT".
  let length = 18;
  while (length > 1 && breakLines(name, length - 1).length === lineCount) length--;
  const lines = breakLines(name, length);
  const font = isArabic ? ARABIC_FONT : LOGO_FONT;
  const widths = await Promise.all(lines.map((line) => widthOfText(line, font, LOGO_SIZE)));
  const width = Math.max(...widths);
  // Carries the baseline from line to line, so the lines have to be handled in order. Each adds
  // its own height, with more for Arabic and for lines that NFD changes, which are those with
  // composed accents.
  let y = LOGO_MARGIN;
  const texts = lines.map((line, at) => {
    // Measured widths of 200 and 400 give sizes 192 and 96, and both lines come out 400 wide.
    const size = (LOGO_SIZE * width) / widths[at]!;
    // Accents stand above capitals.
    y += size * (isArabic ? 1.3 : line === line.normalize('NFD') ? 1 : 1.2);
    return `<text x="${width / 2 + LOGO_MARGIN}" y="${y}" font-size="${size}">${escapeText(line)}</text>`;
  });
  const drawing = svg(
    width + 2 * LOGO_MARGIN,
    y + LOGO_SIZE,
    `<g fill="#fff" text-anchor="middle" font-family="${font}">${texts.join('')}</g>`,
  );
  return { ...drawing, isTrimmed: true };
}

/**
 * From line to line, and what reaches below the last one. Arabic letters have much
 * more there than Latin ones.
 */
const spacingOf = (language: string | undefined, size: number) =>
  language === 'ar' ? { step: 1.3 * size, below: 0.45 * size } : { step: size, below: 0.2 * size };

/**
 * Fills each line greedily. A word longer than the limit is not split but gets a line to itself,
 * and empty text gives one empty line.
 */
function breakLines(text: string, atMost: number) {
  const lines = [''];
  for (const word of text.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`.trim();
    if (longer.length <= atMost || lines.at(-1) === '') lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines;
}

const SKINS = ['#f6d3b8', '#e8b48c', '#c98a5e', '#9a623d', '#6f4429'];
const HAIR = ['#1d1512', '#3b2416', '#6b3e1f', '#b07a3b', '#d9c08a', '#7a2f1d'];
/**
 * Compared as text with the birthday: "1969-12-31" sorts before it, "1970-01-01" after it.
 */
const GREY_IF_BORN_BEFORE = '1970';
const GREY_HAIR = ['#8d8d94', '#b9bac2'];
const CLOTHES = ['#27364f', '#6c2b3a', '#2f5d50', '#42386b', '#8a5a22', '#202024'];
const WALLS = ['#8fb8de', '#f2b5a7', '#b7d7b0', '#d8c3f0', '#f0d79a', '#9fd3cf'];

function drawPerson(index: number, isOld = false) {
  // Each feature has a salt of its own, so skin colour does not settle hair colour. New salts or
  // list lengths would change faces that browsers already keep.
  const choose = (values: string[], salt: number) => values[pick(values.length, index, salt)]!;
  const [skin, hair] = [choose(SKINS, 51), choose(isOld ? GREY_HAIR : HAIR, 52)];
  const hasLongHair = pick(2, index, 20) === 0;
  const face = `<ellipse cx="200" cy="225" rx="${72 + pick(12, index, 53)}" ry="98" fill="${skin}"/>`;
  const eyes = [168, 232].map((x) => `<ellipse cx="${x}" cy="222" rx="7" ry="9" fill="#22181a"/>`).join('');
  const back = hasLongHair ? `<path d="M95,230a105,125 0 0 1 210,0v170h-210z" fill="${hair}"/>` : '';
  const fringe = 30 + pick(40, index, 54);
  const front = `<path d="M114,214q-8,-112 86,-112t86,112q-${fringe},-58 -86,-58t-86,58z" fill="${hair}"/>`;
  const smile = `<path d="M172,272q28,${14 + pick(14, index, 56)} 56,0" stroke="#7c3f38" stroke-width="6" fill="none" stroke-linecap="round"/>`;
  // SVG paints in the order written: long hair goes behind the shoulders and neck, the front hair
  // over the face.
  return svg(
    400,
    600,
    `<rect width="400" height="600" fill="${choose(WALLS, 57)}"/>${back}
    <path d="M40,600q0,-190 160,-190t160,190z" fill="${choose(CLOTHES, 58)}"/>
    <path d="M165,300h70v110q-35,40 -70,0z" fill="${skin}"/><path d="M165,318q35,30 70,0v-18h-70z" opacity=".15"/>
    ${face}${eyes}<path d="M198,230l-8,26h14" stroke="#0003" stroke-width="5" fill="none"/>${smile}${front}`,
  );
}

const CHANNEL_COLOURS: Record<string, string> = {
  general: '#3d5afe',
  news: '#d50000',
  sport: '#00a152',
  film: '#6a1b9a',
  kids: '#ff8f00',
  documentary: '#00838f',
  music: '#d81b60',
};

function drawChannel(index: number) {
  const { name, theme } = channel(index);
  // The first word is set large and the rest small below it. A name of one word leaves the label
  // empty.
  const [station = '', ...rest] = name.split(' ');
  const label = rest.join(' ').toUpperCase();
  return svg(
    400,
    240,
    `<rect x="10" y="10" width="380" height="220" rx="36" fill="${CHANNEL_COLOURS[theme]}"/>
    <path d="M10,150q190,-70 380,0v44a36,36 0 0 1 -36,36h-308a36,36 0 0 1 -36,-36z" fill="#000" opacity=".18"/>
    <g fill="#fff" text-anchor="middle">
      <text x="200" y="126" font-size="${Math.min(72, 560 / station.length)}">${station}</text>
      <text x="200" y="190" font-size="40" letter-spacing="4" opacity=".92">${label}</text>
    </g>`,
  );
}

/** Its two letters; real flags would have to be brought along. */
function drawCountry(code: string) {
  // Both letters feed the hue, so a code keeps its colour.
  const hue = pick(360, code.charCodeAt(0), code.charCodeAt(1));
  return svg(
    96,
    64,
    `<rect width="96" height="64" rx="8" fill="hsl(${hue},45%,38%)"/>
    <text x="48" y="44" font-size="34" fill="#fff" text-anchor="middle">${code.toUpperCase()}</text>`,
  );
}
