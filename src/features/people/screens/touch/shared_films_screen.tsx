/*
 * Shows the films two people have in common. The pair arrives as props and goes whole into
 * useSharedFilms, whose answer leads to an error page with a retry button, the result, or a
 * spinner while there is neither. The result then flows down to one card per film. Each card also
 * receives the shared result, because the roles sit on the film while the names beside them sit on
 * the two people.
 */
import { useTranslation } from 'react-i18next';
import type { SharedFilm, SharedFilms } from '#features/metadata';
import { AvailabilityBadge, StarRating } from '#features/posters';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { departmentLabel } from '../../data/person_texts.ts';
import { useOpenCredit } from '../../data/use_credits.ts';
import { type PersonPair, useSharedFilms } from '../../data/use_shared_films.ts';
import { CreditPicture } from '../credit_picture.tsx';
import { Portrait } from '../portrait.tsx';
import { ListRow, PageError, ScrollingPage } from './page_parts.tsx';
import styles from './shared_films_screen.module.css';

/**
 * Counted in characters. A role of 20 stays whole, while one of 21 keeps its first 18 and gains
 * three dots, so a shortened role is 21 characters long.
 */
const LONGEST_ROLE = 20;

export function SharedFilmsScreen(people: PersonPair) {
  const { t } = useTranslation();
  // The problem is tested before the data, so the error page wins if both are set. The reason
  // 'error' puts the error itself into the text, 'noToken' has its own message and other reasons
  // share one.
  const { data, problem, retry } = useSharedFilms(people);
  return (
    <ScrollingPage accent="var(--accent-colour)">
      <div className={styles.glow} />
      {problem ? (
        <PageError
          text={
            problem.reason === 'error'
              ? t('sharedFilms.error', { error: problem.error })
              : t(
                  problem.reason === 'noToken'
                    ? 'sharedFilms.tokenUnavailable'
                    : 'sharedFilms.cannotLoadFilms',
                )
          }
          retryLabel={t('sharedFilms.retry')}
          onRetry={retry}
        />
      ) : data ? (
        <FilmsOfBoth shared={data} />
      ) : (
        <div className={styles.loading}>
          <Spinner size={40} colour="var(--accent-colour)" label={t('common.loading')} />
        </div>
      )}
    </ScrollingPage>
  );
}

/**
 * The cards appear one after another: the first waits 240 ms, the second 272 ms, and from index 10
 * on the delay stays at 560 ms, so the end of a long list is not held back further.
 */
function FilmsOfBoth({ shared }: { shared: SharedFilms }) {
  const { t } = useTranslation();
  return (
    <div className={styles.content}>
      <header className={styles.people}>
        <PersonBlock person={shared.person1} />
        <span className={styles.link}>
          <AppIcon glyph="people" size={22} />
        </span>
        <PersonBlock person={shared.person2} />
      </header>
      <h1 className={styles.count}>
        {t('sharedFilms.sharedFilms')} <span>{shared.totalCount}</span>
      </h1>
      {shared.sharedFilms.map((film, index) => (
        <div
          key={index}
          className={styles.film}
          style={{ animationDelay: `${Math.min(560, 240 + 32 * index)}ms` }}
        >
          <SharedFilmCard film={film} shared={shared} />
        </div>
      ))}
      {shared.sharedFilms.length === 0 && (
        <EmptyState glyph="filmPlaceholder" text={t('sharedFilms.noSharedFilmsFound')} />
      )}
    </div>
  );
}

function PersonBlock({ person }: { person: SharedFilms['person1'] }) {
  const { t } = useTranslation();
  return (
    <div className={styles.person}>
      <Portrait address={person.photo} width={100} height={130} radius={16} />
      <b>{person.name}</b>
      {departmentLabel(t, person.department)}
    </div>
  );
}

/**
 * The dot after the year needs both a year and a rating. The double negation turns a 0 into false
 * there, because React would print the number but draws nothing for false.
 */
function SharedFilmCard({ film, shared }: { film: SharedFilm; shared: SharedFilms }) {
  const openCredit = useOpenCredit();
  const open = () => {
    lightHaptic();
    openCredit(film);
  };
  return (
    <ListRow
      title={film.title}
      onTap={open}
      leading={
        <>
          <CreditPicture credit={film} width={60} height={85} radius={8} />
          <span className={styles.dot}>
            <AvailabilityBadge title={film} size={20} />
          </span>
        </>
      }
    >
      <span>
        {film.year}
        {!!film.year && !!film.rating && ' •'}
        <StarRating rating={film.rating} />
      </span>
      <span>
        <RoleChip name={shared.person1.name} part={film.person1Role} colour="var(--light-accent-colour)" />
        <RoleChip name={shared.person2.name} part={film.person2Role} colour="#c3c5cf" />
      </span>
    </ListRow>
  );
}

/**
 * A null or empty role gives no chip. Otherwise the first word of the name stands before the role,
 * so 'Anna Bell' with the role 'Pilot' becomes 'Anna: Pilot'.
 */
const RoleChip = ({ name, part, colour }: { name: string; part: string | null; colour: string }) =>
  part && (
    <span className={styles.role} style={{ color: colour }}>
      {`${name.split(' ')[0]}: ${part.length > LONGEST_ROLE ? `${part.slice(0, LONGEST_ROLE - 2)}...` : part}`}
    </span>
  );
