/** Two soft strokes, a deep one and its fifth above. */
const STROKES = [
  { atSeconds: 0.05, hertz: 98 },
  { atSeconds: 0.27, hertz: 147 },
];
const OVERTONES = [1, 2, 3.01];
const VOLUME = 0.5;
const FADE_SECONDS = 1.1;

/** Plays the sound that opens a film, if the browser can. `volume` is 0 to 1. Returns a function that stops it. */
export function playStartSound(volume: number) {
  if (!('AudioContext' in globalThis)) return () => {};
  const audio = new AudioContext();
  const end = () => {
    if (audio.state !== 'closed') void audio.close();
  };
  // Browsers suspend audio until the first user gesture. The sound must not play later, over the film.
  if (audio.state === 'suspended') {
    end();
    return end;
  }
  const output = new GainNode(audio, { gain: VOLUME * volume });
  output.connect(audio.destination);
  for (const { atSeconds, hertz } of STROKES)
    OVERTONES.forEach((overtone, n) => {
      const start = audio.currentTime + atSeconds;
      const tone = new OscillatorNode(audio, { frequency: hertz * overtone });
      const loudness = new GainNode(audio, { gain: 0 });
      loudness.gain.setValueAtTime(0, start);
      loudness.gain.linearRampToValueAtTime(0.5 / (n + 1) ** 2, start + 0.012);
      loudness.gain.exponentialRampToValueAtTime(0.0005, start + FADE_SECONDS / (n + 1));
      tone.connect(loudness).connect(output);
      tone.start(start);
      tone.stop(start + FADE_SECONDS);
    });
  return end;
}
