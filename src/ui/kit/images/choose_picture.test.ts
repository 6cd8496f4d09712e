/*
 * Pins down, as tables, which picture a title gets in which frame, how large a copy is requested,
 * and whether a row is upright or wide. The long table drives `choosePicture` with titles built
 * from the wording of its first column, so rewording a row can change what it tests. Shapes are
 * width divided by height throughout.
 */
import { expect, it } from 'vitest';
import { boxOfFrame, choosePicture, inSizeFor, type PictureFrame, rowForm } from './choose_picture.ts';

const [UPRIGHT, WIDE] = [2 / 3, 16 / 9];
const frames = (...of: PictureFrame[]) => of;
const [tiles, cards] = [frames('upright', 'fan'), frames('wide', 'hero')];

// A row must give the same result in each of its frames. In the third column a missing address has
// a shape not known yet, while null rules the picture out: with `poster: null`, even an upright
// tile falls back to the backdrop.
it.each([
  // what the title has, the frames, what the addresses turned out to be, what is drawn
  ['both', tiles, {}, 'filling poster'],
  ['both', cards, {}, 'filling backdrop'],
  ['only a wide picture', [...tiles, ...cards], {}, 'filling backdrop'],
  ['only a poster', tiles, {}, 'filling poster'],
  ['only a poster', cards, {}, 'whole poster'],
  ['only a poster', cards, { poster: WIDE }, 'filling poster'],
  ['only a poster', frames('ground'), {}, 'colours poster'],
  ['both', frames('ground'), {}, 'filling backdrop'],
  ['nothing', [...tiles, ...cards], {}, 'none'],
  ['both', tiles, { poster: null }, 'filling backdrop'],
  ['both', cards, { backdrop: null }, 'whole poster'],
  ['both', cards, { backdrop: UPRIGHT }, 'whole poster'],
  ['both', cards, { backdrop: UPRIGHT, poster: WIDE }, 'filling poster'],
  ['both', cards, { backdrop: UPRIGHT, poster: null }, 'whole backdrop'],
  ['both', [...tiles, ...cards], { backdrop: null, poster: null }, 'none'],
  ['a poster, while a wide picture is asked for', tiles, {}, 'filling poster'],
  ['a poster, while a wide picture is asked for', cards, {}, 'colours poster'],
  ['a poster, while a wide picture is asked for', cards, { poster: WIDE }, 'colours poster'],
  ['a wide picture, while name and poster are asked for', tiles, {}, 'colours'],
  ['a wide picture, while name and poster are asked for', cards, {}, 'filling backdrop'],
] as const)('of a title with %s draws in the frames %j, knowing %j: %s', (has, inFrames, shapes, drawn) => {
  // For the backdrop, undefined means that it is still being asked for and null that there is
  // none. A wide frame shows the difference: with only a poster it draws 'colours poster' while
  // waiting, but 'whole poster' once no backdrop is to come. A null name marks a title whose name
  // and poster are still awaited.
  const title = {
    name: has.includes('while name') ? null : 'A film',
    posterUrl: /^both|poster/.test(has) && !has.includes('while name') ? 'poster' : null,
    backdropUrl: has.includes('while a wide') ? undefined : /^both|wide/.test(has) ? 'backdrop' : null,
  };
  const shapeOf = (address: string) => (shapes as Record<string, number | null>)[address];
  for (const frame of inFrames) {
    const { kind, address } = choosePicture(title, frame, shapeOf);
    // A choice without an address leaves just its kind, as in 'none' or 'colours'.
    expect([kind, address].filter(Boolean).join(' ')).toBe(drawn);
  }
});

it('asks for a copy that covers a wide frame, whatever the shape of the picture', () => {
  const covered = ([width, height]: readonly number[], shape: number) => {
    const box = boxOfFrame('wide', { width: width!, height: height! });
    // The copy is as tall as the box asks, or taller if its width needs it. A 16:9 copy spanning
    // 1280 is 720 tall, more than the frame's 400. Spanning 280 takes only 157.5, so there the
    // height of 165 decides and the copy becomes 293 wide.
    const copyHeight = Math.max(box.height, box.width / shape);
    return [Math.round(copyHeight * shape), Math.round(copyHeight)];
  };
  expect(covered([280, 165], WIDE)).toEqual([293, 165]);
  expect(covered([1280, 400], WIDE)).toEqual([1280, 720]);
  expect(covered([280, 165], UPRIGHT)).toEqual([110, 165]);
});

// The size in the address is replaced by one that suits the width, whether or not it was larger
// before: 1200 pixels turn w780 into w1280, and 1440 ask for the original. The last address has no
// size part, so the check is only that its file name is still there.
it.each([
  ['https://img.example/t/p/w1280/a.jpg', 'wide', 1200, 'w1280'],
  ['https://img.example/t/p/w780/a.jpg', 'wide', 1200, 'w1280'],
  ['https://img.example/t/p/w1280/a.jpg', 'wide', 1440, 'original'],
  ['https://img.example/t/p/w342/a.jpg', 'upright', 540, 'w780'],
  ['https://list.example/a.jpg', 'wide', 1440, 'a.jpg'],
] as const)('asks for %s as a %s picture of %d pixels in the size "%s"', (address, shape, width, size) => {
  expect(inSizeFor(address, shape, width)).toContain(`/${size}`);
});

// Two of four wide pictures are enough for a wide row, one is not. With film data the row is wide
// even if no title has a wide picture yet.
it.each([
  // wide pictures among four titles, film data, the row's form
  [0, false, 'upright'],
  [1, false, 'upright'],
  [2, false, 'wide'],
  [0, true, 'wide'],
] as const)(
  'a row in which %i of 4 titles have a wide picture, film data %s, is %s',
  (wide, hasFilmData, form) => {
    // With `wide` at 2, the titles at 0 and 1 get a backdrop and those at 2 and 3 get null.
    const titles = Array.from({ length: 4 }, (_, at) => ({ backdropUrl: at < wide ? 'backdrop' : null }));
    expect(rowForm(titles, hasFilmData)).toBe(form);
  },
);
