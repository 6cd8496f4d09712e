/*
 * Draws the head of a person's page: portrait, a line about the role or department, the name, a
 * few fact chips and a biography that can unfold. The facts are computed from the `Person` on each
 * render, and the unfolded state lives in the biography alone, so toggling it leaves the rest
 * untouched.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { characterEyebrow, departmentLabel } from '../../data/person_texts.ts';
import { useIsAtHome } from '../../data/use_credits.ts';
import type { Person } from '../../data/use_person.ts';
import { Portrait } from '../portrait.tsx';
import styles from './actor_hero.module.css';

/**
 * Counted in characters. A text of exactly 120 is still shown whole and gets no button.
 */
const SHORT_BIOGRAPHY = 120;

export function ActorHero({ person, isWide }: { person: Person; isWide: boolean }) {
  const { t } = useTranslation();
  const { identity, profile, marathons } = person;
  // The hook is called once and returns the test that `filter` then applies to each credit.
  const count = person.filmography.filter(useIsAtHome()).length;
  // Each entry is either a text or something falsy, and `flatMap` drops the falsy ones by
  // returning an empty array. The `typeof` check lets an age of 0 through. A birthplace of "Lyon,
  // Rhône, France" is cut to "Lyon". The texts serve as keys below, so two equal chips would
  // clash.
  const chips = [
    typeof profile?.age === 'number' && t('actorFilmography.age', { years: String(profile.age) }),
    profile?.placeOfBirth?.split(',')[0]?.trim(),
    count > 0 && t('actorFilmography.countAtHome', { count }),
    isWide && marathons.length >= 2 && `${t('actorFilmography.marathons')} ${marathons.length}`,
  ].flatMap((chip) => chip || []);
  // The wide layout draws the portrait even without a photo, while the phone layout drops its
  // frame.
  return (
    <header className={isWide ? styles.wide : styles.phone}>
      {isWide ? (
        <Portrait address={identity.photo} width={200} height={270} radius={20} />
      ) : (
        identity.photo && (
          <div className={styles.portrait}>
            <NetworkImage address={identity.photo} alignment="top" />
          </div>
        )
      )}
      <div className={styles.texts}>
        <div className={styles.names}>
          <p>
            {marathons[0]
              ? characterEyebrow(t, marathons[0].characterName)
              : departmentLabel(t, profile?.knownForDepartment ?? null)}
          </p>
          <h1 dir="auto">{identity.name}</h1>
        </div>
        {chips.length > 0 && (
          <ul className={styles.chips}>
            {chips.map((chip) => (
              <li key={chip}>{chip}</li>
            ))}
          </ul>
        )}
        {person.biography && <ActorBiography text={person.biography} />}
      </div>
    </header>
  );
}

function ActorBiography({ text }: { text: string }) {
  const { t } = useTranslation();
  const [isExpanded, setIsExpanded] = useState(false);
  const isLong = text.length > SHORT_BIOGRAPHY;
  const toggle = () => {
    lightHaptic();
    setIsExpanded(!isExpanded);
  };
  // The changing key makes React replace the paragraph on each toggle instead of updating it.
  return (
    <div className={styles.biography}>
      <p key={String(isExpanded)} dir="auto" className={isLong && !isExpanded ? styles.collapsed : undefined}>
        {text}
      </p>
      {isLong && (
        <button type="button" aria-expanded={isExpanded} onClick={toggle}>
          {t(isExpanded ? 'actorFilmography.seeLess' : 'actorFilmography.seeMore')}
        </button>
      )}
    </div>
  );
}
