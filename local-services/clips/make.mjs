// Draws the clips of the demo provider: node local-services/clips/make.mjs [name …]
// Their scenes end as they begin, so that a clip can follow itself without a jump.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';
import { SCENES } from './scenes.mjs';

const FRAMES_PER_SECOND = 25;
/** A multiple of 0.32 s: then 25 pictures a second and the sound at 48 kHz end together. */
const SECONDS = 19.2;
const SOUND_RATE = 48_000;
/** The encoder puts this many samples in front; without them the sound would be longer than the picture. */
const SOUND_LEAD = 1024;

const CLIPS = {
  sd: { scene: 'balloons', width: 640, height: 360, quality: 27 },
  hd: { scene: 'bay', width: 1280, height: 720, quality: 29 },
  fhd: { scene: 'city', width: 1920, height: 1080, quality: 31 },
};
const X264 = 'keyint=48:min-keyint=48:scenecut=0:bframes=0:ref=1:weightp=0:cabac=0:slices=8:threads=1';
const LANGUAGES = [
  { code: 'fra', title: 'Français', subtitles: 'fr.srt', notes: [220, 277.2, 329.6] },
  { code: 'eng', title: 'English', subtitles: 'en.srt', notes: [293.7, 370, 440] },
];

async function make(name, { scene, width, height, quality }) {
  const encoder = spawn('ffmpeg', encoding(name, width, height, quality), {
    cwd: fileURLToPath(new URL('.', import.meta.url)),
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  const frames = Math.round(SECONDS * FRAMES_PER_SECOND);
  for (let frame = 0; frame < frames; frame += 8) {
    const some = Array.from({ length: Math.min(8, frames - frame) }, (_, next) =>
      draw(SCENES[scene]((frame + next) / frames) + counter((frame + next) / frames), width, height),
    );
    for (const pixels of await Promise.all(some)) {
      if (!encoder.stdin.write(pixels)) await once(encoder.stdin, 'drain');
    }
  }
  encoder.stdin.end();
  const [code] = await once(encoder, 'close');
  if (code !== 0) throw new Error(`ffmpeg ended with ${code}`);
}

const counter = (moment) =>
  `<rect y="644" width="${1280 * moment}" height="6" fill="#f3a712"/>` +
  `<text x="640" y="696" font-size="44" text-anchor="middle" fill="#fff" font-family="sans-serif">${(moment * SECONDS).toFixed(1)} s</text>`;

const draw = (shapes, width, height) =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 720" width="${width}" height="${height}">${shapes}</svg>`,
    ),
  )
    .removeAlpha()
    .raw()
    .toBuffer();

function encoding(name, width, height, quality) {
  const sounds = LANGUAGES.flatMap(({ notes }) => ['-f', 'lavfi', '-i', sound(notes)]);
  const subtitles = LANGUAGES.flatMap((language) => ['-i', language.subtitles]);
  const maps = LANGUAGES.flatMap(({ code, title }, at) => [
    ...['-map', `${at + 1}:a`, `-metadata:s:a:${at}`, `language=${code}`],
    ...[`-metadata:s:a:${at}`, `handler_name=${title}`],
    ...['-map', `${at + 1 + LANGUAGES.length}:s`, `-metadata:s:s:${at}`, `language=${code}`],
  ]);
  return [
    ...['-y', '-v', 'error', '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${width}x${height}`],
    ...['-r', String(FRAMES_PER_SECOND), '-i', '-', ...sounds, ...subtitles, '-map', '0:v', ...maps],
    ...['-c:v', 'libx264', '-profile:v', 'main', '-pix_fmt', 'yuv420p', '-preset', 'veryslow'],
    // The last slice of each picture holds the strip that the clock is written on while the clip is sent.
    ...['-crf', String(quality), '-x264-params', X264],
    ...['-c:a', 'aac', '-b:a', '32k', '-ac', '1', '-ar', String(SOUND_RATE)],
    ...['-c:s', 'mov_text', '-disposition:s', '0', '-bitexact', '-movflags', '+faststart', `${name}.mp4`],
  ];
}

/** A soft chord that swells and fades twice in a clip. */
function sound(notes) {
  const samples = Math.round(SECONDS * SOUND_RATE) - SOUND_LEAD;
  const chord = notes.map((hertz) => `sin(2*PI*${hertz}*t)`).join('+');
  const wave = `0.03*(${chord})*(1-cos(4*PI*t/${SECONDS}))/2`;
  return `aevalsrc=exprs='${wave}':s=${SOUND_RATE},atrim=end_sample=${samples}`;
}

const wanted = process.argv.slice(2);
for (const [name, clip] of Object.entries(CLIPS)) {
  if (wanted.length === 0 || wanted.includes(name)) await make(name, clip);
}
