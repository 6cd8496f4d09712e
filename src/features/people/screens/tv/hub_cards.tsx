/*
 * Draws the focusable cards of the television filmography view, for a credit, a marathon, a
 * character and a frequent collaborator. Each card picks out its own data and sends the remaining
 * tile props through cardProps, so that focus node, activation, ring and scroll position are set
 * in one place. The cards hold no state and do not navigate themselves; activation goes to the
 * caller's onActivate.
 */
import { useTranslation } from 'react-i18next';
import type { FilmographyCredit, FrequentCollaborator } from '#features/metadata';
import { ColorPill } from '#kit/focus/tv_catalog_controls.tsx';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvPersonAvatar, type TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import type { CharacterGroup } from '../../data/character_groups.ts';
import { postersOf } from '../../data/marathons.ts';
import { departmentLabel, titleWithYear } from '../../data/person_texts.ts';
import { PosterSpread } from '../poster_spread.tsx';
import styles from './hub_cards.module.css';

/** Leaves room for the row's title above the focused card. */
const ROW_ALIGNMENT = 0.2;

/**
 * Turns the tile's onActivate into the onSelect of TvFocusCard. The cards spread the result last,
 * so these values win over equal props written before it.
 */
const cardProps = ({ focusNode, onActivate }: TvTileProps) => ({
  focusNode,
  onSelect: onActivate,
  scrollAlignment: ROW_ALIGNMENT,
  showRing: true,
});

/** Its caption shows only while it has the focus. */
export function CreditPosterCard({
  credit,
  inPlaylist,
  width = 105,
  ...tile
}: TvTileProps & { credit: FilmographyCredit; inPlaylist: boolean; width?: number }) {
  // The height follows the width at 2 to 3, so the default 105 gives 157.5. A title outside the
  // playlist is dimmed to 0.45 and carries a pill, but its activation handler stays in place.
  const { t } = useTranslation();
  return (
    <div className={styles.credit}>
      <TvFocusCard cornerRadius={7} label={credit.title} {...cardProps(tile)}>
        <div className={styles.face}>
          <TvNetworkImage
            address={credit.posterUrl}
            width={width}
            height={width * 1.5}
            opacity={inPlaylist ? 1 : 0.45}
          />
          {!inPlaylist && (
            <ColorPill colour="#000000c7" fontSize={9} className={styles.missing}>
              {t('actorFilmography.notInPlaylist')}
            </ColorPill>
          )}
        </div>
      </TvFocusCard>
      <p dir="auto">
        <b>{credit.title}</b>
        {credit.year}
      </p>
    </div>
  );
}

/**
 * The group must hold at least one credit, since the footer reads the first one without a check.
 * The accent reaches the stylesheet as the --tint variable.
 */
export function MarathonCard({
  group,
  accent,
  summary,
  ...tile
}: TvTileProps & { group: CharacterGroup; accent: string; summary: string }) {
  const { t } = useTranslation();
  return (
    <TvFocusCard shape="button" cornerRadius={14} {...cardProps(tile)}>
      <div className={styles.marathon} style={{ '--tint': accent }}>
        <PosterSpread group={group} height={86} step={15} angle={0.14} className={styles.fan} />
        <small>{group.characterName}</small>
        <h3>{t('actorFilmography.sagaOf', { name: group.title })}</h3>
        <p>{summary}</p>
        <footer>
          <b>
            <AppIcon glyph="play" size={tvScaled(15)} />
            {t('actorFilmography.start')}
          </b>
          <span>{titleWithYear(group.credits[0]!)}</span>
        </footer>
      </div>
    </TvFocusCard>
  );
}

/**
 * Uses the first poster of the group, at the same 105 by 157.5 as a credit card of default width.
 */
export function CharacterCard({ group, ...tile }: TvTileProps & { group: CharacterGroup }) {
  const { t } = useTranslation();
  return (
    <TvFocusCard cornerRadius={7} {...cardProps(tile)}>
      <div className={styles.face}>
        <TvNetworkImage address={postersOf(group)[0]} width={105} height={157.5} />
        <div className={styles.character}>
          <b>{group.characterName}</b>
          {t('actorFilmography.films', { count: group.credits.length })}
        </div>
      </div>
    </TvFocusCard>
  );
}

/**
 * The name is drawn below the round card, outside the focusable part, so the card also receives it
 * as its label.
 */
export function DuoCard({
  collaborator: { name, photo, department, count },
  ...tile
}: TvTileProps & { collaborator: FrequentCollaborator }) {
  const { t } = useTranslation();
  return (
    <div className={styles.duo}>
      <TvFocusCard shape="circular" cornerRadius={32} label={name} {...cardProps(tile)}>
        <TvPersonAvatar name={name} photoUrl={photo} size={64} />
      </TvFocusCard>
      <b>{name}</b>
      <small>{`${departmentLabel(t, department)} · ${t('actorFilmography.films', { count })}`}</small>
    </div>
  );
}
