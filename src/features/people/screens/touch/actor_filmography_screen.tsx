/*
 * Loads a person from a link and shows the filmography page in one of four states: a problem with
 * a retry button, a skeleton, a wide layout or a phone layout. The screen holds the single
 * `Person` result and hands it, or parts of it, to the sections, which decide for themselves
 * whether they have enough to show. It also takes the page colour from artwork and preloads the
 * posters of the best films.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { PersonLink } from '#features/catalogue';
import { useArtworkAccent } from '#features/posters';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { preloadTitle } from '#kit/images/use_title_picture.ts';
import { OwnMargin } from '#kit/layout/own_margin.tsx';
import { groupAccent } from '../../data/character_groups.ts';
import { type Person, usePerson } from '../../data/use_person.ts';
import { usePeople } from '../../people_services.ts';
import { Portrait } from '../portrait.tsx';
import styles from './actor_filmography_screen.module.css';
import { ActorHero } from './actor_hero.tsx';
import { CareerTimeline } from './career_timeline.tsx';
import {
  BestFilmsRow,
  bestFilmSize,
  CharactersRow,
  DuosSection,
  FurtherCredits,
} from './credit_sections.tsx';
import { MarathonsSection } from './marathons_section.tsx';
import { PageError, ScrollingPage, useIsWidePage } from './page_parts.tsx';

export function ActorFilmographyScreen({ link }: { link: PersonLink }) {
  const { t } = useTranslation();
  const services = usePeople();
  const person = usePerson(link);
  const isWide = useIsWidePage();
  const { problem, marathons, topRatedFilms } = person;
  // Takes the first credit of the first marathon, or the first top-rated film when there is no
  // marathon. With neither, `known` is undefined, which is also the case while both lists are
  // empty, and the accent hook gets no title.
  const [known] = marathons[0]?.credits ?? topRatedFilms;
  const accent = useArtworkAccent(known && lookOf(known), 'upright');
  // Uses the same `bestFilmSize` as BestFilmsRow, so the preload and the row agree on the size. It
  // runs again when the list or the layout width class changes, and nothing waits for the
  // pictures.
  useEffect(() => {
    for (const film of topRatedFilms)
      void preloadTitle(services, lookOf(film), 'upright', bestFilmSize(isWide));
  }, [services, topRatedFilms, isWide]);

  // Keeps the hue of the artwork but raises saturation to at least 60 and fixes lightness at 50:
  // hue 210 with saturation 30 and lightness 20 becomes 210, 60, 50. Dull or dark artwork thus
  // still gives a visible colour. A problem is tested before loading, so it wins if both are set.
  return (
    <ScrollingPage accent={accent ? `hsl(from ${accent} h max(s, 60) 50)` : 'var(--selection-colour)'}>
      {problem ? (
        <PageError
          text={
            problem.reason === 'error'
              ? t('actorFilmography.error', { error: problem.error })
              : t(
                  problem.reason === 'noToken'
                    ? 'actorFilmography.tokenUnavailable'
                    : 'actorFilmography.cannotLoadFilmography',
                )
          }
          retryLabel={t('actorFilmography.retry')}
          onRetry={person.retry}
        />
      ) : person.isLoading ? (
        <ActorPageSkeleton link={link} />
      ) : isWide ? (
        <WideLayout person={person} backdropUrl={link.backdropUrl} />
      ) : (
        <PhoneLayout person={person} />
      )}
    </ScrollingPage>
  );
}

/**
 * One column in reading order. FurtherCredits comes last because it names what the rows of
 * characters and best films leave out.
 */
const PhoneLayout = ({ person }: { person: Person }) => (
  <div className={styles.phone}>
    <ActorHero person={person} isWide={false} />
    <MarathonsSection marathons={person.marathons} isWide={false} />
    <BestFilmsRow credits={person.topRatedFilms} isWide={false} />
    <CharactersRow groups={person.characterGroups} />
    <CareerTimeline filmography={person.filmography} isWide={false} />
    <DuosSection person={person} isWide={false} />
    <FurtherCredits person={person} />
  </div>
);

/**
 * The two glows take the colours of the first two marathons, matching their cards. With fewer than
 * two marathons both glows use colour 0. The character row and the further credits are left out of
 * this layout.
 */
const WideLayout = ({ person, backdropUrl }: { person: Person; backdropUrl: string | undefined }) => (
  <>
    <div
      className={styles.glows}
      style={{ '--first': groupAccent(0), '--second': groupAccent(person.marathons.length >= 2 ? 1 : 0) }}
    >
      {backdropUrl && <NetworkImage address={backdropUrl} className={styles.backdrop} />}
    </div>
    <ActorHero person={person} isWide />
    <div className={styles.columns}>
      <div>
        <OwnMargin>
          <MarathonsSection marathons={person.marathons} isWide />
          <DuosSection person={person} isWide />
          <BestFilmsRow credits={person.topRatedFilms} isWide />
        </OwnMargin>
      </div>
      <CareerTimeline filmography={person.filmography} isWide />
    </div>
  </>
);

/**
 * The name and photo come from the link, so they can be shown before the person has loaded. The
 * widths double as keys and must stay distinct within each list.
 */
const ActorPageSkeleton = ({ link }: { link: PersonLink }) => (
  <div className={styles.skeleton} aria-busy>
    <div className={styles.identity}>
      <Portrait address={link.photoUrl} width={120} height={156} radius={16} />
      <div>
        <h1 dir="auto">{link.name}</h1>
        {[70, 50, 60].map((width) => (
          <i key={width} style={{ width: `${width}%` }} />
        ))}
      </div>
    </div>
    {[100, 95, 70].map((width) => (
      <i key={width} style={{ width: `${width}%` }} />
    ))}
    <i style={{ width: 140, height: 20, marginTop: 28 }} />
    {[0, 1, 2, 3].map((tile) => (
      <i key={tile} style={{ height: 84, borderRadius: 'var(--radius-panel)' }} />
    ))}
  </div>
);
