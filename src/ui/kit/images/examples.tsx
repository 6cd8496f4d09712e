/*
 * Draws the gallery's examples of picture components, with addresses that come from
 * `useExamplePictures`. They place pictures beside cases where an address is dead, absent or still
 * awaited, so that the fallbacks can be compared. `Header` also holds a state that its button
 * switches, and `Backdrops` drives a motion value for as long as it is mounted. The default export
 * maps a name to the component that draws it.
 */
import { animate, useMotionValue } from 'motion/react';
import { useEffect, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { DriftingBackdrop } from '../gallery/drifting_backdrop.tsx';
import { useExamplePictures } from '../gallery/example_pictures.ts';
import type { Examples } from '../gallery/examples.ts';
import { sectionTitleStyle } from '../gallery/text_styles.ts';
import { DetailHeaderView } from './detail_header_view.tsx';
import styles from './examples.module.css';
import { InitialsAvatar } from './initials_avatar.tsx';
import { NetworkImage } from './network_image.tsx';
import { TitleLogo } from './title_logo.tsx';
import { TitlePicture } from './title_picture.tsx';
import { TvNetworkImage } from './tv_network_image.tsx';

/**
 * `gone.jpg` is the dead address that `Titles` uses too, so the third tile shows what remains
 * without a picture. The last one fits its picture uncut into a square.
 */
function Pictures() {
  const picture = useExamplePictures();
  return (
    <div className={styles.row}>
      <TvNetworkImage address={picture('f3p.jpg')} width={110} height={165} cornerRadius={12} />
      <TvNetworkImage address={picture('f8p.jpg')} width={110} height={165} cornerRadius={12} opacity={0.5} />
      <TvNetworkImage address={picture('gone.jpg')} width={110} height={165} cornerRadius={12} />
      <TvNetworkImage address={picture('c4.png')} width={165} height={165} cornerRadius={12} fit="contain" />
    </div>
  );
}

/**
 * The widths must differ, because `Titles` uses them as React keys. `frame` could not serve, as
 * `wide` occurs twice.
 */
const FRAMES = [
  { frame: 'upright', width: 140, height: 210 },
  { frame: 'wide', width: 280, height: 165 },
  { frame: 'wide', width: 220, height: 130 },
] as const;

/**
 * The looks lead `choosePicture` into its different branches. With only a poster, a wide frame
 * gets `whole` unless the poster's loaded shape is at least 1.2, which makes it `filling`. Two
 * dead addresses end in `none` once both shapes are null. The null name and undefined backdrop of
 * the last look count as awaited, so an upright frame is filled by the poster while a wide one
 * gets only `colours`.
 */
function Titles() {
  const picture = useExamplePictures();
  const looks: Record<string, TitleLook> = {
    'Both pictures': { name: 'Both', posterUrl: picture('f3p.jpg'), backdropUrl: picture('f3b.jpg') },
    'Only a poster': { name: 'A poster', posterUrl: picture('f8p.jpg'), backdropUrl: null },
    'A wide poster': { name: 'A wide one', posterUrl: picture('f9b.jpg'), backdropUrl: null },
    'Dead addresses': {
      name: 'The River after the Rain',
      posterUrl: picture('gone.jpg'),
      backdropUrl: picture('gone.jpg'),
    },
    'Without pictures': { name: 'Ma nuit chez Maud', posterUrl: null, backdropUrl: null },
    'Still asked for': { name: null, posterUrl: picture('f12p.jpg'), backdropUrl: undefined },
  };
  return Object.entries(looks).map(([what, title]) => (
    <div key={what} className={styles.row}>
      {FRAMES.map((box) => (
        <TitlePicture key={box.width} title={title} {...box} className={styles.title} />
      ))}
      <TitlePicture title={title} frame="wide" width={280} height={165} isNamed className={styles.title}>
        <span className={styles.caption}>{title.name}</span>
      </TitlePicture>
      <div className={styles.hero}>
        <TitlePicture title={title} frame="hero" />
        <b>{what}</b>
      </div>
    </div>
  ));
}

/**
 * Where a letter is drawn, "missing" gives M, "Élodie" gives É, and the empty name gives a
 * question mark.
 */
function Avatars() {
  const picture = useExamplePictures();
  return (
    <div className={styles.row}>
      <InitialsAvatar address={picture('c1.png')} name="Channel" />
      <InitialsAvatar address={picture('c5.png')} name="Highlighted" highlighted />
      <InitialsAvatar address={picture('a7.jpg')} name="Portrait" size={96} />
      <InitialsAvatar address={picture('gone.png')} name="missing" />
      <InitialsAvatar name="Élodie" />
      <InitialsAvatar name="" />
    </div>
  );
}

function Header() {
  const picture = useExamplePictures();
  // Starting with true shows the parts at once, without an entrance. The first press hides them
  // and the second plays the entrance: the title after 120 ms, the meta line after 180 ms, the
  // backdrop without a delay.
  const [ready, setReady] = useState(true);
  return (
    <>
      <div className={styles.header}>
        <DetailHeaderView part="backdrop" ready={ready}>
          <NetworkImage address={picture('f12b.jpg', 'w1280')} />
        </DetailHeaderView>
        <div className={styles.details}>
          <DetailHeaderView part="title" ready={ready}>
            <TitleLogo
              logoAddress={picture('f12l.png')}
              fallback={<h3 style={sectionTitleStyle({ isTvDevice: false, large: true })}>A film</h3>}
              maxHeight={72}
              maxWidth={280}
            />
          </DetailHeaderView>
          <DetailHeaderView part="meta" ready={ready} staggerIndex={1}>
            2025 · 1 h 48 · Drama
          </DetailHeaderView>
        </div>
      </div>
      <button type="button" className={styles.button} onClick={() => setReady(!ready)}>
        {ready ? 'Load again' : 'Show'}
      </button>
    </>
  );
}

function Backdrops() {
  const picture = useExamplePictures();
  const animation = useMotionValue(0);
  useEffect(() => {
    const running = animate(animation, 1, {
      duration: 8,
      repeat: Number.POSITIVE_INFINITY,
      repeatType: 'reverse',
    });
    // The animation repeats without end, so it would go on after unmounting if it were not stopped
    // here.
    return () => running.stop();
  }, [animation]);
  const address = picture('f21b.jpg', 'w1280');
  return (
    <div className={styles.header}>
      {address && <DriftingBackdrop address={address} animation={animation} direction={1} />}
    </div>
  );
}

export default {
  TitlePicture: Titles,
  TvNetworkImage: Pictures,
  InitialsAvatar: Avatars,
  'DetailHeaderView and TitleLogo': Header,
  DriftingBackdrop: Backdrops,
} satisfies Examples;
