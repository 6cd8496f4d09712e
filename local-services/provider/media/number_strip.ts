import { BitReader, BitWriter, escapeUnit, unescapeUnit } from './bits.ts';
import type { Clip } from './clip.ts';

const BLOCK = 16;
const BACKGROUND = 35;
const INK = 220;
/** The background's Cb and Cr samples, one for every four pixels. */
const COLOURS = Buffer.concat([Buffer.alloc(64, 133), Buffer.alloc(64, 124)]);
const RAW_BLOCK = 25;
const RAW_BLOCK_AFTER_OTHERS = 30;
const FLAT_BLOCK = 3;

const KEY_PICTURE = 5;
const DECODER_SET_UP = 7;
const EXTRAS = 6;

/** Lines of a digit that are lit, clockwise from the top, the middle one last. */
const LIT: Record<string, string> = {
  0: 'abcdef',
  1: 'bc',
  2: 'abged',
  3: 'abgcd',
  4: 'fgbc',
  5: 'afgcd',
  6: 'afgedc',
  7: 'abc',
  8: 'abcdefg',
  9: 'abcdfg',
  '-': 'g',
};

export interface Numbers {
  left: string;
  right: string;
}
interface Box {
  row: number;
  column: number;
  rows: number;
  columns: number;
  /** Pixels of each block, as the decoder takes them. */
  blocks: Buffer[];
}

/**
 * Writes numbers into pictures that are encoded already. The clips keep the lowest part of each picture in a
 * slice of its own; it is replaced by one whose changed blocks hold plain pixels, which needs no encoder.
 */
export class NumberStrip {
  readonly #clip: Clip;
  readonly #format: ReturnType<typeof readFormat>;
  readonly #columns: number;
  readonly #heads = new Map<Buffer, ReturnType<typeof splitPicture>>();

  constructor(clip: Clip) {
    this.#clip = clip;
    this.#format = readFormat(clip.videoSetUp);
    this.#columns = Math.ceil(clip.width / BLOCK);
  }

  /**
   * The units of a picture. Between key pictures only numbers that changed since the one before are drawn.
   */
  write(picture: Buffer, numbers: Numbers, before: Numbers | null) {
    let split = this.#heads.get(picture);
    if (!split) {
      split = splitPicture(picture, this.#format);
      this.#heads.set(picture, split);
    }
    const boxes: Box[] = [];
    const isWhole = split.isKey || !before;
    if (isWhole || numbers.left !== before.left) boxes.push(this.#draw(numbers.left, 'left', split.firstRow));
    if (isWhole || numbers.right !== before.right) {
      boxes.push(this.#draw(numbers.right, 'right', split.firstRow));
    }
    return [...split.units, this.#slice(split, boxes)];
  }

  #slice({ head, headBits, firstRow, isKey }: ReturnType<typeof splitPicture>, boxes: Box[]) {
    const rows = Math.ceil(this.#clip.height / BLOCK) - firstRow;
    const blocks: (Buffer | undefined)[] = new Array(rows * this.#columns);
    for (const box of boxes) {
      for (const [at, block] of box.blocks.entries()) {
        const row = box.row + Math.floor(at / box.columns);
        blocks[row * this.#columns + box.column + (at % box.columns)] = block;
      }
    }
    // The flat blocks take their colour from their neighbours, so the first one has to bring it.
    if (isKey) blocks[0] ??= blockOf(() => BACKGROUND);
    const drawn = blocks.reduce((sum) => sum + 1, 0);
    const slice = new BitWriter(head.length + drawn * 400 + blocks.length * 2 + 64);
    const bits = new BitReader(head);
    while (bits.position < headBits) slice.write(bits.read(1), 1);
    slice.writeNumber(0); // quality as set for the clip
    slice.writeNumber(1); // edges between blocks stay sharp
    if (isKey) this.#writeWhole(slice, blocks);
    else writeChanges(slice, blocks);
    return escapeUnit(slice.end());
  }

  #writeWhole(slice: BitWriter, blocks: (Buffer | undefined)[]) {
    for (let at = 0; at < blocks.length; at++) {
      const block = blocks[at];
      if (block) {
        writeRaw(slice, block, RAW_BLOCK);
        continue;
      }
      slice.writeNumber(FLAT_BLOCK);
      slice.writeNumber(0); // colours from the neighbours too
      slice.writeNumber(0); // same quality
      // The code for "no coefficients" is longer next to a raw block.
      const besideRaw = (at % this.#columns > 0 && blocks[at - 1]) || blocks[at - this.#columns];
      if (besideRaw) slice.write(0b000011, 6);
      else slice.write(1, 1);
    }
  }

  #draw(text: string, side: keyof Numbers, firstRow: number): Box {
    const { width, height } = this.#clip;
    const space = height - firstRow * BLOCK;
    const digit = Math.round(space * 0.5);
    const [top, step] = [Math.round(space * 0.25), Math.round(digit * 0.75)];
    const from = side === 'left' ? Math.round(width * 0.04) : Math.round(width * 0.96) - text.length * step;
    const column = Math.floor((from - 1) / BLOCK);
    const row = Math.floor((top - 1) / BLOCK);
    const columns = Math.ceil((from + text.length * step + 1) / BLOCK) - column;
    const rows = Math.ceil((top + digit + 1) / BLOCK) - row;
    const pixels = Buffer.alloc(rows * columns * BLOCK * BLOCK, BACKGROUND);
    const fill = (x: number, y: number, right: number, bottom: number) => {
      for (let line = Math.round(y); line < Math.round(bottom); line++) {
        const start = line * columns * BLOCK;
        pixels.fill(INK, start + Math.round(x), start + Math.round(right));
      }
    };
    for (const [at, character] of [...text].entries()) {
      drawDigit(fill, character, from - column * BLOCK + at * step, top - row * BLOCK, digit);
    }
    const blocks = Array.from({ length: rows * columns }, (_, at) => {
      const start = Math.floor(at / columns) * BLOCK * columns * BLOCK + (at % columns) * BLOCK;
      return blockOf((line) => pixels.subarray(start + line * columns * BLOCK));
    });
    return { row, column, rows, columns, blocks };
  }
}

function drawDigit(
  fill: (x: number, y: number, right: number, bottom: number) => void,
  character: string,
  x: number,
  y: number,
  height: number,
) {
  const [width, line] = [height * 0.55, height * 0.13];
  const [right, middle, bottom] = [x + width, y + (height - line) / 2, y + height];
  if (character === ':') {
    const centre = x + width / 2;
    for (const at of [0.3, 0.7]) {
      fill(centre - line / 2, y + height * at - line / 2, centre + line / 2, y + height * at + line / 2);
    }
  }
  const lines: Record<string, [number, number, number, number]> = {
    a: [x, y, right, y + line],
    b: [right - line, y, right, middle + line],
    c: [right - line, middle, right, bottom],
    d: [x, bottom - line, right, bottom],
    e: [x, middle, x + line, bottom],
    f: [x, y, x + line, middle + line],
    g: [x, middle, right, middle + line],
  };
  for (const name of LIT[character] ?? '') fill(...lines[name]!);
}

/** Luminance in lines of 16, then the colours. */
function blockOf(line: (at: number) => Buffer | number) {
  const block = Buffer.allocUnsafe(BLOCK * BLOCK);
  for (let at = 0; at < BLOCK; at++) {
    const pixels = line(at);
    if (typeof pixels === 'number') block.fill(pixels, at * BLOCK, (at + 1) * BLOCK);
    else pixels.copy(block, at * BLOCK, 0, BLOCK);
  }
  return Buffer.concat([block, COLOURS]);
}

function writeRaw(slice: BitWriter, block: Buffer, kind: number) {
  slice.writeNumber(kind);
  slice.align();
  slice.writeBytes(block);
}

function writeChanges(slice: BitWriter, blocks: (Buffer | undefined)[]) {
  let unchanged = 0;
  for (let at = 0; at < blocks.length; at++) {
    const block = blocks[at];
    if (!block) {
      unchanged++;
      continue;
    }
    slice.writeNumber(unchanged);
    unchanged = 0;
    writeRaw(slice, block, RAW_BLOCK_AFTER_OTHERS);
  }
  if (unchanged > 0) slice.writeNumber(unchanged);
}

/** Reads the bit lengths of the slice header's fields. */
function readFormat(setUp: Buffer) {
  const bits = new BitReader(unescapeUnit(setUp.subarray(8, 8 + setUp.readUInt16BE(6))));
  bits.read(32); // kind of unit, profile and level
  bits.readNumber();
  const frameBits = bits.readNumber() + 4;
  const hasOrder = bits.readNumber() === 0;
  const orderBits = hasOrder ? bits.readNumber() + 4 : 0;
  bits.readNumber();
  bits.read(1);
  const columns = bits.readNumber() + 1;
  return { frameBits, orderBits, columns };
}

/** Removes the last slice, keeping the header fields that it shares with the others. */
function splitPicture(picture: Buffer, { frameBits, orderBits, columns }: ReturnType<typeof readFormat>) {
  const units: Buffer[] = [];
  for (let at = 0; at < picture.length; ) {
    const size = picture.readUInt32BE(at);
    units.push(picture.subarray(at + 4, at + 4 + size));
    at += 4 + size;
  }
  const last = units.pop()!;
  const head = unescapeUnit(last.subarray(0, 64));
  const isKey = (head[0]! & 31) === KEY_PICTURE;
  const bits = new BitReader(head);
  bits.read(8);
  const firstRow = bits.readNumber() / columns;
  bits.readNumber(); // kind of slice
  bits.readNumber(); // set-up
  bits.read(frameBits);
  if (isKey) bits.readNumber(); // number of the key picture
  bits.read(orderBits);
  // The clips are made with one reference picture in its plain order, so these are single flags.
  bits.read(isKey ? 2 : 3);
  const isPicture = (unit: Buffer) => {
    const kind = unit[0]! & 31;
    return kind !== EXTRAS && kind < DECODER_SET_UP;
  };
  return { units: units.filter(isPicture), head, headBits: bits.position, firstRow, isKey };
}
