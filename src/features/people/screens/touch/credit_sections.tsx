/*
 * Holds the sections of a person's page that list credits or people: best films, characters,
 * frequent collaborators and the remaining credits. Each takes its data from the loaded person and
 * renders nothing when it has too little, so the page can place them without checks. Taps lead to
 * a credit, to a group page or to the films shared with a collaborator. The sections share the
 * poster size, the rail spacing and the list row, which keeps them aligned.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { FilmographyCredit, FrequentCollaborator } from '#features/metadata';
import { PressableCard, Rail, StarRating, useRailSpace } from '#features/posters';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { type CharacterGroup, keyOfGroup } from '../../data/character_groups.ts';
import { creditKey, keyOfRole } from '../../data/credit_lists.ts';
import { useIsMissing, useOpenCredit } from '../../data/use_credits.ts';
import type { Person } from '../../data/use_person.ts';
import { usePeople } from '../../people_services.ts';
import { CreditPicture } from '../credit_picture.tsx';
import { Portrait } from '../portrait.tsx';
import { useOpenGroup } from './actor_group_page.tsx';
import styles from './credit_sections.module.css';
import { CreditAvailabilityBadge, ListRow, PageSection } from './page_parts.tsx';
import { SharedFilmsScreen } from './shared_films_screen.tsx';

/** The space at the top is for a card that lifts under the mouse. */
const RAIL_SPACE = { gap: 12, top: 10, bottom: 0 };
/** Two lines of Arabic, which are the tallest. */
const FILM_TITLE_HEIGHT = 49;
/**
 * How many titles the closing sentence spells out before it turns to a count.
 */
const NAMED_CREDITS = 2;

/**
 * Exported because the screen preloads posters with it. A size changed here reaches the preload
 * and the row together.
 */
export const bestFilmSize = (isWide: boolean) =>
  isWide ? { width: 120, height: 180 } : { width: 106, height: 159 };

/**
 * The item height is the poster plus room for the title: 180 + 49 = 229 when wide and 159 + 49 =
 * 208 otherwise. A credit without a rating, or with a rating of 0, gets no star label.
 */
export function BestFilmsRow({
  credits,
  isWide,
}: {
  credits: readonly FilmographyCredit[];
  isWide: boolean;
}) {
  const { t } = useTranslation();
  const openCredit = useOpenCredit();
  const size = bestFilmSize(isWide);
  const space = useRailSpace(RAIL_SPACE);
  // Comes after the hooks, which must run in the same order on each render, also when the list is
  // empty.
  if (credits.length === 0) return null;
  return (
    <PageSection title={t('actorFilmography.bestMovies')} subtitle={t('actorFilmography.bestMoviesSub')}>
      <Rail
        items={credits}
        keyOf={keyOfRole}
        itemWidth={size.width}
        itemHeight={size.height + FILM_TITLE_HEIGHT}
        {...space}
      >
        {(credit) => (
          <PressableCard liftOnHover label={credit.title} onTap={() => openCredit(credit)}>
            <CreditPicture credit={credit} {...size} />
            {!!credit.rating && (
              <span className={styles.rating}>
                <StarRating rating={credit.rating} />
              </span>
            )}
            <CreditAvailabilityBadge credit={credit} />
            <span className={styles.filmTitle} dir="auto">
              {credit.title}
            </span>
          </PressableCard>
        )}
      </Rail>
    </PageSection>
  );
}

/**
 * A single group is not worth a row, so it takes two to show one. The index goes along to
 * `openGroup` and decides the accent of the opened page, so `groups` should keep the order that
 * the colours of other sections rely on. The picture is the first credit with a poster, or else
 * simply the first credit, so no group may be empty.
 */
export function CharactersRow({ groups }: { groups: readonly CharacterGroup[] }) {
  const { t } = useTranslation();
  const openGroup = useOpenGroup();
  const space = useRailSpace(RAIL_SPACE);
  if (groups.length < 2) return null;
  return (
    <PageSection title={t('actorFilmography.characters')}>
      <Rail items={groups} keyOf={keyOfGroup} itemWidth={120} itemHeight={180} {...space}>
        {(group, index) => (
          <PressableCard liftOnHover label={group.characterName} onTap={() => openGroup(group, index)}>
            <CreditPicture
              credit={group.credits.find(({ posterUrl }) => posterUrl) ?? group.credits[0]!}
              width={120}
              height={180}
              radius={12}
            />
            <span className={styles.character}>
              <b>{group.characterName}</b>
              {t('actorFilmography.films', { count: group.credits.length })}
            </span>
          </PressableCard>
        )}
      </Rail>
    </PageSection>
  );
}

/**
 * The comparison ignores case, so "Directing" and "directing" both count.
 */
const isDirector = ({ department }: FrequentCollaborator) => department.toLowerCase() === 'directing';

/**
 * Lists the people this person often works with. A director is shown alone as "directed by", while
 * others appear as a pair with the person's own portrait first.
 */
export function DuosSection({ person, isWide }: { person: Person; isWide: boolean }) {
  const { t } = useTranslation();
  const { navigator } = usePeople();
  const { identity, frequentCollaborators: received } = person;
  if (received.length === 0) return null;
  // On the phone, directors move to the end: false becomes 0 and true becomes 1. The sort is
  // stable, so director A followed by actors B and C gives B, C, A. `toSorted` returns a new array
  // and leaves the person's own list as it was.
  const collaborators = isWide
    ? received
    : received.toSorted((a, b) => Number(isDirector(a)) - Number(isDirector(b)));
  // `enterMs` must follow the spread, or a value in `fadeInRoute` would override the 300.
  const openSharedFilms = (collaborator: FrequentCollaborator) => {
    lightHaptic();
    void navigator.push(<SharedFilmsScreen person1={identity} person2={collaborator} />, {
      ...fadeInRoute,
      enterMs: 300,
    });
  };
  return (
    <PageSection title={t('actorFilmography.duos')}>
      <div className={isWide ? styles.duoGrid : styles.list}>
        {collaborators.map((collaborator) => {
          const { id, name, count } = collaborator;
          // Chooses three things at once: the title, the number of portraits and the wording of
          // the count.
          const directs = isDirector(collaborator);
          return (
            <ListRow
              key={id}
              title={t(directs ? 'actorFilmography.directedBy' : 'actorFilmography.withPerson', { name })}
              onTap={() => openSharedFilms(collaborator)}
              leading={
                <span className={styles.portraits}>
                  {(directs ? [collaborator] : [identity, collaborator]).map(({ photo }, index) => (
                    <Portrait key={index} address={photo} width={46} height={46} radius={23} />
                  ))}
                </span>
              }
            >
              {t(directs ? 'actorFilmography.films' : 'actorFilmography.filmsTogether', { count })}
            </ListRow>
          );
        })}
      </div>
    </PageSection>
  );
}

/** Names the credits that no section above shows, and unfolds the complete list. */
export function FurtherCredits({
  person: { filmography, characterGroups, topRatedFilms },
}: {
  person: Person;
}) {
  const { t } = useTranslation();
  const [showsAll, setShowsAll] = useState(false);
  const isMissing = useIsMissing();
  const openCredit = useOpenCredit();
  // Compares by `creditKey` and not by object, so a credit counts as mentioned even if the lists
  // hold different objects for it.
  const mentioned = new Set(
    [...characterGroups.flatMap(({ credits }) => credits), ...topRatedFilms].map(creditKey),
  );
  // Keeps the order of the filmography, so the titles named first are the earliest in that list.
  const rest = filmography.filter((credit) => !mentioned.has(creditKey(credit))).map(({ title }) => title);
  // When everything is already mentioned, the complete list is not offered either.
  if (rest.length === 0) return null;
  // Five remaining titles name two and leave a count of 3. Two titles give 0 and one gives -1, and
  // in both cases the "and others" part is left out.
  const count = rest.length - NAMED_CREDITS;
  const others = count > 0 ? `… ${t('actorFilmography.andOthers', { count })}` : '';
  const toggle = () => {
    lightHaptic();
    setShowsAll(!showsAll);
  };
  // The unfolded list runs over the whole `filmography`, not over `rest`, so it repeats credits
  // shown further up. Its rows show the rating next to the year, so a credit without a year shows
  // no rating.
  return (
    <>
      <button type="button" className={styles.further} aria-expanded={showsAll} onClick={toggle}>
        {`${t('actorFilmography.alsoIn', { titles: `${formatList(t, rest.slice(0, NAMED_CREDITS))}${others}` })}. `}
        <b>{t(showsAll ? 'actorFilmography.seeLess' : 'actorFilmography.seeAll')}</b>
      </button>
      {showsAll && (
        <div className={styles.list}>
          {filmography.map((credit, index) => (
            <ListRow
              key={index}
              title={credit.title}
              isDimmed={isMissing(credit)}
              onTap={() => openCredit(credit)}
              leading={
                <>
                  <CreditPicture credit={credit} width={52} height={78} radius={8} />
                  <CreditAvailabilityBadge credit={credit} />
                </>
              }
            >
              {credit.year && (
                <span>
                  {credit.year}
                  <StarRating rating={credit.rating} />
                </span>
              )}
              {credit.character && <i>{credit.character}</i>}
            </ListRow>
          ))}
        </div>
      )}
    </>
  );
}
