import { AnimatePresence, animate, motion, useMotionValue } from 'motion/react';
import { memo, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useKit } from '#kit/kit_services.ts';
import { type MoodParticle, MoodParticlePainter } from '#kit/painters/mood_particles.tsx';
import { StripePainter } from '#kit/painters/painters.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useMood } from '../../mood_services.ts';
import { type FilmQuote, filmQuotes } from './film_quotes.ts';
import styles from './mood_wheel.module.css';

const EMOJIS = '🎬 🍿 🎭 🌙 ☀️ 🏙️ 🦋 💧 🧊 🔥 💀 🎵 ❤️ 🚀 🌈 🎪'.split(' ');
const POSTERS = [
  'qJ2tW6WMUDux911r6m7haRef0WH',
  'gEU2QniE6E77NI6lCU6MxlNBvIx',
  '8uO0gUM8aNqYLs1OsTBQiXu0fEv',
  'pIkRyD18kl4FhoCNQuWxWu5cBLM',
  'd5NXSklXo0qyIYkgV94XAgMIckC',
  'sv1xJUazXeYqALzczSZ3O6nkH75',
  'fiVW06jE7z9YnO4trhaMEdclSiC',
  'rCzpDGLbOoPwLjy3OAm5NUPOTrC',
  '7WsyChQLEftFiDOVTGkv3hFpyyt',
  'q6y0Go1tsGEsmtFryDOJo3dEmqu',
];
/** Lengths of the poster list that a row moves in 30 seconds. The last two rows show only in wide windows. */
const ROW_SPEEDS = [2, -1.5, 1, 1.8, -1.2];
const PARTICLE_COUNTS = { high: 80, mid: 25, low: 0 };
const THINKING_LINES = [
  'analyzing',
  'exploring',
  'gems',
  'matching',
  'curating',
  'preparing',
  'almost',
] as const;

/** Counts up from 0 at this interval. */
function useTicks(intervalMs: number, last = Number.POSITIVE_INFINITY) {
  const [ticks, setTicks] = useState(0);
  useEffect(() => {
    if (ticks >= last) return;
    const timer = setTimeout(() => setTicks(ticks + 1), intervalMs);
    return () => clearTimeout(timer);
  }, [ticks, last, intervalMs]);
  return ticks;
}

/** The scene shown while picks are prepared. Its bar creeps towards 90 % until the response is there. */
export function MoodWheel({ moodLabel, isAnswered }: { moodLabel: string; isAnswered: boolean }) {
  const ticks = useTicks(300);
  const progress = isAnswered ? 1 : 0.9 * (1 - 0.92 ** ticks);
  return (
    <div className={styles.scene}>
      <Backdrop />
      <div className={styles.content}>
        <Quotes />
        <Emblem moodLabel={moodLabel} />
        <div className={styles.track} role="progressbar" aria-valuenow={Math.floor(progress * 100)}>
          <i style={{ width: `${progress * 100}%` }} />
        </div>
        <small>{Math.floor(progress * 100)}%</small>
        <StatusLine />
      </div>
    </div>
  );
}

const Backdrop = memo(() => {
  const { artworkUrls } = useMood();
  const { performanceTier } = useKit().device;
  const [particles] = useState(() =>
    Array.from({ length: PARTICLE_COUNTS[performanceTier] }, randomParticle),
  );
  const drift = useLoop(20);
  const stripes = useLoop(8);
  const posters = POSTERS.map((name) => artworkUrls.tmdb(`/${name}.jpg`, 'w342'));
  return (
    <div className={styles.backdrop} aria-hidden dir="ltr">
      {particles.length > 0 && <MoodParticlePainter particles={particles} t={drift} />}
      <div className={styles.rows}>
        {ROW_SPEEDS.map((speed, row) => (
          <div
            key={row}
            style={{
              animationDuration: `${30 / Math.abs(speed)}s`,
              animationDirection: speed < 0 ? 'reverse' : 'normal',
            }}
          >
            {[...posters, ...posters].map((_, at) => (
              <NetworkImage
                key={at}
                className={styles.poster}
                address={posters.at(row % 2 ? -1 - (at % posters.length) : at % posters.length)}
                width={100}
                height={150}
                fallback={
                  <span className={styles.noPoster}>
                    <AppIcon glyph="filmPlaceholder" size={28} />
                  </span>
                }
              />
            ))}
          </div>
        ))}
      </div>
      <i className={styles.veil} />
      {['top', 'bottom'].map((edge) => (
        <div key={edge} className={styles.stripes} style={{ [edge]: 0 }}>
          <StripePainter value={stripes} />
        </div>
      ))}
    </div>
  );
});

const randomParticle = (): MoodParticle => ({
  x: Math.random(),
  y: Math.random(),
  size: Math.random() * 4 + 0.5,
  speed: Math.random() * 0.5 + 0.1,
  opacity: Math.random() * 0.4 + 0.05,
  glow: Math.random() > 0.7,
  phase: Math.random() * 2 + 1,
});

/** Runs from 0 to 1 again and again, unless motion is switched off. */
function useLoop(seconds: number) {
  const value = useMotionValue(0);
  useEffect(() => {
    if (document.documentElement.dataset.motion === 'off') return;
    const loop = animate(value, [0, 1], {
      duration: seconds,
      ease: 'linear',
      repeat: Number.POSITIVE_INFINITY,
    });
    return () => loop.stop();
  }, [value, seconds]);
  return value;
}

/** Each emoji lies in another part of the font, and would begin as an empty box while that part loads. */
function useIsEmojiFontReady() {
  const [isReady, setIsReady] = useState(!document.fonts);
  useEffect(() => {
    const tell = () => setIsReady(true);
    void document.fonts?.load('1em "Own Emoji", "Noto Emoji"', EMOJIS.join('')).then(tell, tell);
  }, []);
  return isReady;
}

function Emblem({ moodLabel }: { moodLabel: string }) {
  const isReady = useIsEmojiFontReady();
  const [first] = useState(() => Math.floor(Math.random() * EMOJIS.length));
  const index = (first + useTicks(1500)) % EMOJIS.length;
  return (
    <div className={styles.emblem}>
      <div className={styles.halo} aria-hidden>
        {isReady && <span key={index}>{EMOJIS[index]}</span>}
      </div>
      <h1>MOOD ROULETTE</h1>
      <p>{moodLabel}</p>
    </div>
  );
}

function StatusLine() {
  const { t } = useTranslation();
  const line = THINKING_LINES[useTicks(3000) % THINKING_LINES.length]!;
  return (
    <AnimatePresence mode="wait" initial={false}>
      <motion.p
        key={line}
        className={styles.status}
        initial={{ opacity: 0 }}
        animate={{ opacity: 1 }}
        exit={{ opacity: 0 }}
        transition={{ duration: 0.5 }}
      >
        {t(`moodRoulette.thinking.${line}`)}
      </motion.p>
    </AnimatePresence>
  );
}

function Quotes() {
  const { language } = useTranslation().i18n;
  const [quotes] = useState(() => filmQuotes(language));
  const index = useTicks(7000) % quotes.length;
  return (
    <AnimatePresence mode="wait">
      <motion.figure
        key={index}
        className={styles.quote}
        dir="ltr"
        initial={{ opacity: 0, y: 10, scale: 0.85 }}
        animate={{ opacity: 1, y: 0, scale: 1 }}
        exit={{ opacity: 0, y: 10 }}
        transition={{ duration: 0.6 }}
      >
        <TypedQuote quote={quotes[index]!} />
      </motion.figure>
    </AnimatePresence>
  );
}

function TypedQuote({ quote: [line, film, year] }: { quote: FilmQuote }) {
  const typed = useTicks(35, line.length + 1);
  const isTyping = typed <= line.length;
  return (
    <>
      <blockquote>
        {line.slice(0, typed)}
        {/* The rest keeps its room, so that the lines do not move while they are typed. */}
        {isTyping && <span className={styles.untyped}>{line.slice(typed)}</span>}
      </blockquote>
      <figcaption data-hidden={isTyping || undefined}>
        {film} ({year})
      </figcaption>
    </>
  );
}
