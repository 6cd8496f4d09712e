import { type CSSProperties, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import logo from '#kit/theme/logo.svg';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import styles from './stream_intro_overlay.module.css';

const PARTICLES = 30;

/** The logo over the darkened artwork while a film starts. `StreamIntro` controls its timing. */
export function StreamIntroOverlay({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const intro = useNotifier(page, ({ view }) => view.intro);
  const name = useNotifier(page, ({ view }) => view.title);
  const posterUrl = useNotifier(page, ({ view }) => view.posterUrl);
  const backdropUrl = useNotifier(page, ({ view }) => view.backdropUrl);
  const particles = useMemo(() => Array.from({ length: PARTICLES }, newParticle), []);
  if (!intro) return null;
  return (
    <div
      className={styles.intro}
      style={{ '--exit': `${intro.exitMs ?? 0}ms` } as CSSProperties}
      data-leaving={intro.exitMs !== null || undefined}
    >
      <TitlePicture title={{ name, posterUrl, backdropUrl }} frame="ground" />
      <div className={styles.dark} />
      <div className={styles.rays} />
      <div className={styles.glow} />
      {particles.map((style, n) => (
        <i key={n} className={styles.particle} style={style} />
      ))}
      <div className={styles.ring} />
      <div className={styles.logo}>
        <img src={logo} alt="" />
      </div>
      <div className={styles.vignette} />
      {intro.hasStatus && (
        <>
          <div className={styles.back}>
            <IconButton
              glyph="back"
              label={t('playerControls.back')}
              filled
              autofocus
              onPress={() => page.exitPlayer()}
            />
          </div>
          <div className={styles.status} role="status">
            <div className={styles.bar} data-moves />
            {intro.isSlow && <p>{t('playerControls.introSlow')}</p>}
            {intro.isSlow && <LighterOffer page={page} />}
          </div>
        </>
      )}
    </div>
  );
}

/** Offered once per intro. */
function LighterOffer({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const [isUsed, setIsUsed] = useState(false);
  useNotifier(page, ({ view }) => view.versions);
  const lighter = page.parts.versions.lighter();
  if (!lighter || isUsed) return null;
  return (
    <ActionButton
      label={t('playerControls.introStartLighter', { target: lighter.label })}
      variant="primary"
      autofocus
      onPress={() => {
        setIsUsed(true);
        void page.parts.versions.switchStreamVersion(lighter.version);
      }}
    />
  );
}

/** Returns the style of a particle that flies into the logo from a random direction. */
function newParticle(): CSSProperties {
  const angle = Math.random() * 2 * Math.PI;
  const distance = 0.35 + Math.random() * 0.4;
  const near = () => 0.03 + Math.random() * 0.06;
  const away = (x: number, y: number) => `${Math.cos(angle) * x * 100}cqw ${Math.sin(angle) * y * 100}cqh`;
  return {
    '--from': away(distance, distance),
    '--to': away(near(), near()),
    '--size': `${3 * (0.6 + Math.random() * 1.8)}px`,
    '--delay': `${Math.random() * 450}ms`,
    '--opacity': 0.15 + Math.random() * 0.35,
  } as CSSProperties;
}
