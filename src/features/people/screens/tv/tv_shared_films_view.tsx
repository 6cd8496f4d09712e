import { useTranslation } from 'react-i18next';
import { keyOfTitle } from '#core/titles.ts';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { uniqueKeys } from '#kit/lists/unique_keys.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvDetailLoadFailure, TvDetailPageFrame } from '#kit/tv_detail/tv_detail_frame.tsx';
import { useOpenCredit } from '../../data/use_credits.ts';
import { type PersonPair, useSharedFilms } from '../../data/use_shared_films.ts';
import { Portrait } from '../portrait.tsx';
import { SharedFilmRow } from '../shared_film_row.tsx';
import styles from './tv_shared_films_view.module.css';

export function TvSharedFilmsView(people: PersonPair) {
  const { t } = useTranslation();
  const openCredit = useOpenCredit();
  const { data, problem, retry } = useSharedFilms(people);
  const { person1, person2 } = data ?? people;
  const films = data?.sharedFilms ?? [];
  const keyOf = uniqueKeys((index) => keyOfTitle(films[index]!));
  return (
    <TvDetailPageFrame backdrop={<div className={styles.glow} />}>
      <div className={styles.content}>
        <header className={styles.people}>
          <NamedPortrait {...person1} />
          <span className={styles.link}>
            <AppIcon glyph="people" size={tvScaled(28)} />
          </span>
          <NamedPortrait {...person2} />
        </header>
        <h1>{`${person1.name} & ${person2.name}`}</h1>
        {data && <p className={styles.count}>{t('actorFilmography.films', { count: films.length })}</p>}
        <div className={styles.films}>
          {problem ? (
            <TvDetailLoadFailure text={t('sharedFilms.cannotLoadFilms')} textWidth={700} onRetry={retry} />
          ) : !data ? (
            [0, 1, 2, 3, 4].map((block) => <i key={block} className={styles.placeholder} />)
          ) : films.length === 0 ? (
            <EmptyState glyph="filmPlaceholder" text={t('sharedFilms.noSharedFilmsFound')} />
          ) : (
            <>
              <h2>{t('sharedFilms.sharedFilms')}</h2>
              <TvFocusList axis="vertical" className={styles.list}>
                {films.map((film, index) => (
                  <SharedFilmRow
                    key={keyOf(index)}
                    film={film}
                    firstName={person1.name}
                    secondName={person2.name}
                    // The first row sits low enough for the portraits to stay in view.
                    scrollAlignment={index === 0 ? 1 : 0.5}
                    onTap={() => openCredit(film)}
                  />
                ))}
              </TvFocusList>
            </>
          )}
        </div>
      </div>
    </TvDetailPageFrame>
  );
}

function NamedPortrait({ name, photo }: { name: string; photo: string | null }) {
  const scale = useTvScaleFactor();
  return (
    <div className={styles.portrait}>
      <Portrait address={photo} width={130 * scale} height={130 * scale} radius={28 * scale} />
      <b>{name}</b>
    </div>
  );
}
