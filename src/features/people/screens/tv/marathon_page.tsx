/*
 * Shows one character group as a marathon: a header with poster spread, summary and start button,
 * and below it a numbered rail of the films in the order of group.credits. The start button and
 * the tiles both report a credit through onPlay, so the caller decides what happens with it. The
 * button reports the entry picked by useMarathonEntry, a tile its own credit.
 */
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { FilmographyCredit } from '#features/metadata';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvDetailPageFrame, TvPageHeader, TvTitledRail } from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvPosterTile } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TV_POSTER } from '#kit/tv_detail/tv_rail.tsx';
import type { CharacterGroup } from '../../data/character_groups.ts';
import { keyOfRole } from '../../data/credit_lists.ts';
import { marathonSummary } from '../../data/marathons.ts';
import { useIsAtHome, useIsMissing, useMarathonEntry } from '../../data/use_credits.ts';
import { PosterSpread } from '../poster_spread.tsx';
import styles from './marathon_page.module.css';

export function MarathonPage({
  group,
  accent,
  onPlay,
}: {
  group: CharacterGroup;
  accent: string;
  onPlay: (credit: FilmographyCredit) => void;
}) {
  const { t } = useTranslation();
  // The two checks serve different parts: isAtHome feeds the summary text, while isMissing dims
  // tiles, which can still be activated.
  const isAtHome = useIsAtHome();
  const isMissing = useIsMissing();
  const { credit: next } = useMarathonEntry(group);
  const { credits } = group;
  // The accent is set as --page-accent on both the backdrop and the header text, since a CSS
  // variable reaches just its own element and the descendants, and these two are separate
  // branches.
  return (
    <TvDetailPageFrame backdrop={<div className={styles.backdrop} style={{ '--page-accent': accent }} />}>
      <TvPageHeader className={styles.header}>
        <PosterSpread group={group} height={200} step={35} angle={0.1} />
        <div className={styles.about} style={{ '--page-accent': accent }}>
          <small>{t('actorFilmography.marathon')}</small>
          <h1>{t('actorFilmography.sagaOf', { name: group.title })}</h1>
          <p>{marathonSummary(t, group, isAtHome)}</p>
          <TvFocusList className={styles.buttons}>
            <TvButton
              autofocus
              primary
              icon="play"
              label={t('actorFilmography.start')}
              onPressed={() => onPlay(next)}
            />
          </TvFocusList>
        </div>
      </TvPageHeader>
      <TvTitledRail
        title={t('actorFilmography.inOrder')}
        count={credits.length}
        itemKey={(index) => keyOfRole(credits[index]!)}
        tileWidth={TV_POSTER.width}
        rowHeight={TV_POSTER.height + captionHeight({ hasDetail: true })}
        tileBuilder={(index, focusNode) => {
          // The rail's count is the length of credits, so the index points at an existing entry.
          // The badge shows index + 1, which gives the first film the number 1. Without a year the
          // subtitle is null, though the row height still leaves room for a detail line.
          const credit = credits[index]!;
          return (
            <TvPosterTile
              {...TV_POSTER}
              look={lookOf(credit)}
              title={credit.title}
              subtitle={credit.year ? String(credit.year) : null}
              dimmed={isMissing(credit)}
              badge={<b className={styles.number}>{index + 1}</b>}
              focusNode={focusNode}
              onActivate={() => onPlay(credit)}
            />
          );
        }}
      />
    </TvDetailPageFrame>
  );
}
