import type { Player } from './player.ts';
import type { FilmSize } from './screen.ts';
import { SecondChances } from './second_chances.ts';

/**
 * Makes a frame of each field, and passes progressive frames through, because
 * channels switch between the two.
 */
const DEINTERLACER = 'lavfi=[bwdif=mode=send_field:deint=interlaced]';

/** Phones record upright films lying on their side. */
const TURNS: Record<number, string> = {
  90: 'lavfi=[transpose=clock]',
  180: 'lavfi=[hflip,vflip]',
  270: 'lavfi=[transpose=cclock]',
};

/** The two ways in which HDR pictures state their brightness. */
type HdrGamma = 'pq' | 'hlg';
export const isHdr = (gamma: string | null): gamma is HdrGamma => gamma === 'pq' || gamma === 'hlg';

/** Larger pictures would take more time than there is between two frames. */
const LARGEST = { width: 1920, height: 1080 };
/**
 * Maps the colours of an HDR film to those of ordinary screens. Whoever drags the edge of the window gets the new size
 * afterwards, because each size needs a filter of its own.
 */
const toneMapping = ({ width, height }: FilmSize) =>
  `lavfi=[zscale=min=2020_ncl:pin=2020:w=${width}:h=${height}:f=bilinear:t=linear:npl=203:p=bt709,` +
  'format=gbrpf32le,tonemap=mobius:param=0.6:peak=4.93:desat=0,' +
  'zscale=t=bt709:m=bt709:r=tv,format=yuv420p]:o=[threads=2]';
/** The brightness of each 10-bit value in an ordinary film: greys are right, and strong colours are off. */
const BRIGHTNESS =
  'st(0,pow(max(val-64,0)/876,.012683));' +
  'st(1,49.26*pow(max(ld(0)-.83594,0)/(18.8516-18.6875*ld(0)),6.2774));' +
  '64+876*pow(min(if(lt(ld(1),.6),ld(1),1.0407*(ld(1)-.3459)/(ld(1)-.1593)),1),.41667)';
const CHEAP_MAPPING = {
  pq:
    `lavfi=[format=yuv420p10,lutyuv=y='${BRIGHTNESS}':u='512+(val-512)*3':v='512+(val-512)*3',` +
    'setparams=color_primaries=bt709:color_trc=bt709]',
  // A little pale.
  hlg: 'format:gamma=bt.1886:primaries=bt.709',
} satisfies Record<HdrGamma, string>;

const RESTED_MS = 300;
const SYNC_CHECK_MS = 500;
/** A picture that stays so far behind its sound for so long is too much for this machine. */
const LATE = { seconds: 0.5, forMs: 3000 };

/** Decides which of libmpv's filters a picture needs. Without interlaced frames and HDR that is none. */
export class PictureFilters {
  #isInterlaced = false;
  #rotation = 0;
  #gamma: HdrGamma | null = null;
  #film: FilmSize | null = null;
  #isPaused = false;
  /** This machine has no filter for the right colours, or not enough time for it. */
  #isCheap = false;
  #inUse = '';
  #resizing: NodeJS.Timeout | undefined;
  #watching: NodeJS.Timeout | undefined;
  #lateSince: number | null = null;
  readonly #chances = new SecondChances(() => {
    this.#isCheap = false;
    this.resize();
  });

  constructor(private readonly player: Pick<Player, 'command' | 'get' | 'screen'>) {
    player.screen.onLimit = () => this.resize();
  }

  /** Whether the frames need a filter, without which they are far too bright. */
  get isHdr() {
    return this.#gamma !== null;
  }

  /** Call it for each file: a filter of the former one would hold up the first frame. */
  reset() {
    this.#isInterlaced = false;
    this.#rotation = 0;
    this.#gamma = null;
    this.#film = null;
    this.#isCheap = false;
    this.#chances.reset();
    void this.#apply();
  }

  close() {
    clearTimeout(this.#resizing);
    clearInterval(this.#watching);
    this.#chances.reset();
  }

  /** Only interlaced video pays for this filter. */
  deinterlace() {
    if (this.#isInterlaced) return;
    this.#isInterlaced = true;
    void this.#apply();
  }

  /** libmpv cannot turn a picture itself when it draws in software. Resolves when the next frame will be upright. */
  rotate(degrees: number) {
    this.#rotation = degrees;
    return this.#apply();
  }

  /** The size of a picture that is stored in this one. */
  turned({ width, height }: FilmSize): FilmSize {
    return this.#rotation % 180 === 90 ? { width: height, height: width } : { width, height };
  }

  /** `gamma` is what libmpv calls the transfer of the video, before any filter, and `film` its size when upright. */
  setPicture(gamma: string | null, film: FilmSize) {
    const hdrGamma = isHdr(gamma) && film.width > 0 ? gamma : null;
    const isSameSize = film.width === this.#film?.width && film.height === this.#film.height;
    if (hdrGamma === this.#gamma && (isSameSize || !hdrGamma)) return;
    this.#gamma = hdrGamma;
    this.#film = film;
    void this.#apply();
  }

  /** The filter of a paused film would have no frame to work on. */
  setPaused(isPaused: boolean) {
    if (isPaused === this.#isPaused) return;
    this.#isPaused = isPaused;
    this.#lateSince = null;
    if (!isPaused) this.resize();
  }

  /** Call it when the picture is to have another size. */
  resize() {
    clearTimeout(this.#resizing);
    if (!this.#gamma || this.#isPaused) return;
    this.#resizing = setTimeout(() => void this.#apply(), RESTED_MS);
  }

  async #apply() {
    const { screen } = this.player;
    const size = this.#gamma && largestEven(screen.sizeFor(this.#film!));
    screen.setSize(size);
    const isToneMapped = size !== null && !this.#isCheap;
    const filters = [
      this.#isInterlaced && DEINTERLACER,
      TURNS[this.#rotation],
      isToneMapped && toneMapping(size),
      this.#gamma && this.#isCheap && CHEAP_MAPPING[this.#gamma],
    ];
    const wanted = filters.filter(Boolean).join(',');
    if (wanted === this.#inUse) return;
    this.#inUse = wanted;
    clearInterval(this.#watching);
    this.#lateSince = null;
    if (isToneMapped) this.#watching = setInterval(() => void this.#checkSync(), SYNC_CHECK_MS);
    const error = await this.player.command('vf', 'set', wanted);
    if (error && isToneMapped && wanted === this.#inUse) this.#takeCheapWay();
  }

  async #checkSync() {
    const filters = this.#inUse;
    const isLate = !this.#isPaused && Number(await this.player.get('avsync')) > LATE.seconds;
    if (filters !== this.#inUse) return;
    const now = performance.now();
    this.#lateSince = isLate ? (this.#lateSince ?? now) : null;
    if (this.#lateSince === null || now - this.#lateSince < LATE.forMs) return;
    this.#chances.failed();
    this.#takeCheapWay();
  }

  #takeCheapWay() {
    this.#isCheap = true;
    void this.#apply();
  }
}

/** Half of a picture's colours lie between two pixels, so their number has to be even. */
function largestEven({ width, height }: FilmSize): FilmSize {
  const scale = Math.min(1, LARGEST.width / width, LARGEST.height / height);
  const even = (length: number) => Math.max(2, 2 * Math.round((length * scale) / 2));
  return { width: even(width), height: even(height) };
}
