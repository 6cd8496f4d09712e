import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { FilmographyCredit, FrequentCollaborator } from '#features/metadata';
import { PosterFan } from '#features/posters';
import { TvFocusFrame } from '#kit/focus/frames.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { TvTitlePicture } from '#kit/images/tv_title_picture.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { deepTint } from '#kit/tv_detail/title_art.ts';
import { TvCardCaption } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvPersonAvatar, type TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import type { CharacterGroup } from '../../data/character_groups.ts';
import styles from './tv_person_cards.module.css';

export function TvSagaCard({
  saga,
  accent,
  inPlaylistCount,
  ...focusable
}: TvTileProps & { saga: CharacterGroup; accent: string; inPlaylistCount: number }) {
  const { t } = useTranslation();
  const count = saga.credits.length;
  const years = saga.credits.flatMap(({ year }) => (year ? String(year) : []));
  const [from = '', to = ''] = [years[0], years.at(-1)];
  return (
    <TvFocusable variant="card" {...focusable}>
      <div
        className={styles.saga}
        style={{
          background: `linear-gradient(120deg, ${deepTint(accent, 70, 25)}, ${deepTint(accent, 60, 10)})`,
        }}
      >
        <PosterFan titles={saga.credits.map(lookOf)} height={tvScaled(126)} />
        <div>
          <h3>{t('actorFilmography.sagaOf', { name: saga.title })}</h3>
          <p>
            {from === to
              ? t('tvV2.detail.sagaCount', { count })
              : t('tvV2.detail.sagaSpan', { count, from, to })}
          </p>
          <b style={{ color: inPlaylistCount > 0 ? 'var(--good-colour)' : 'var(--muted-text-colour)' }}>
            {inPlaylistCount > 0
              ? t('tvV2.detail.countInPlaylist', { count: inPlaylistCount })
              : t('tvV2.detail.noneInPlaylist')}
          </b>
        </div>
      </div>
    </TvFocusable>
  );
}

/** Entries that touch each other form one line, with a dot for each. */
export const TvCareerTimelineEntry = ({
  credit,
  isMissing,
  isFirst,
  isLast,
  ...focusable
}: TvTileProps & { credit: FilmographyCredit; isMissing: boolean; isFirst: boolean; isLast: boolean }) => (
  <TvFocusable {...focusable}>
    <div className={styles.entry}>
      <i style={{ '--start': isFirst ? '50%' : '0', '--end': isLast ? '50%' : '0' }} />
      <b>{credit.year}</b>
      <TvFocusFrame>
        <TvTitlePicture title={lookOf(credit)} frame="upright" width={92} height={138} isDimmed={isMissing} />
      </TvFocusFrame>
      <TvCardCaption isCentred name={credit.title} isDimmed={isMissing} />
    </div>
  </TvFocusable>
);

export function TvCollaboratorCard({
  collaborator: { name, photo, count },
  ...focusable
}: TvTileProps & { collaborator: FrequentCollaborator }) {
  const { t } = useTranslation();
  return (
    <TvFocusable variant="card" {...focusable}>
      <div className={styles.card}>
        <TvPersonAvatar name={name} photoUrl={photo} size={64} />
        <div>
          <h3>{name}</h3>
          <p>{t('actorFilmography.filmsTogether', { count })}</p>
        </div>
      </div>
    </TvFocusable>
  );
}

export const TvCharacterCard = ({
  title,
  subtitle,
  ...focusable
}: TvTileProps & { title: string; subtitle: string }) => (
  <TvFocusable variant="card" {...focusable}>
    <div className={`${styles.card} ${styles.character}`}>
      <div>
        <h3>{title}</h3>
        <p>{subtitle}</p>
      </div>
    </div>
  </TvFocusable>
);
