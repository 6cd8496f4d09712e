/*
 * Lays out the whole television page of a title from data that its caller has prepared: picture
 * and heading, then the synopsis or a load failure, a note, the buttons and the two rails. It
 * loads nothing itself. The one thing it owns is the focus of the button row, which it hands to
 * the action bar and also uses when a failed load is tried again.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import type { KnownFacts } from '#features/catalogue';
import type { CastMember } from '#features/metadata';
import { useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvTitlePicture } from '#kit/images/tv_title_picture.tsx';
import { TvDetailLoadFailure, TvDetailPageFrame, TvPageHeader } from '#kit/tv_detail/tv_detail_frame.tsx';
import type { RelatedTitle } from '../../data/related_titles.ts';
import type { DetailHeaderData } from '../../parts/header/detail_header_controller.ts';
import { TvHeroPicture } from './tv_hero_picture.tsx';
import { type TvAction, TvDetailActionBar } from './tv_title_actions.tsx';
import { SYNOPSIS_WIDTH, TvDetailSynopsis, TvTitleHeading } from './tv_title_header.tsx';
import styles from './tv_title_page.module.css';
import { peopleOf, TvCastRail, TvRelatedRail } from './tv_title_rails.tsx';

/** The television's page of a film, and of every title that the playlist lacks. */
export function TvTitlePage({
  title: { name, look, facts, headerData },
  kicker,
  synopsis,
  failure,
  note,
  actions,
  children,
  cast,
  isLoading,
  related,
}: {
  title: {
    readonly name: string;
    readonly look: TitleLook;
    readonly facts: KnownFacts;
    readonly headerData: DetailHeaderData;
  };
  kicker: string;
  synopsis: string | null | undefined;
  /** Takes the place of the synopsis. */
  failure: { text: string; onRetry: () => void } | null;
  /** Shown above the buttons. */
  note?: ReactNode;
  /**
   * A null stands for a button that does not apply. The action bar filters it out, so callers can
   * keep a fixed order.
   */
  actions: readonly (TvAction | null)[];
  /** Shown below the buttons. */
  children?: ReactNode;
  cast: readonly CastMember[] | null | undefined;
  /**
   * Matters only while there are no people to show: the cast rail then keeps its height free
   * instead of vanishing.
   */
  isLoading: boolean;
  related: readonly RelatedTitle[];
}) {
  const { t } = useTranslation();
  const buttons = useListFocus();
  // Moves the focus to the buttons before it retries. If the retry clears the failure, the pressed
  // button is unmounted, and the focus would go with it.
  function retry() {
    buttons.requestFocus();
    failure?.onRetry();
  }
  // Names what the down key leads to. It counts people with peopleOf, as the cast rail does, so a
  // cast whose entries are all unusable promises no rail. Without people and related titles it is
  // false, and the down hint is left out.
  const below =
    peopleOf(cast).length > 0
      ? t('tvV2.detail.hintCastAndSimilar')
      : related.length > 0 && t('vod.moreLikeThis');
  // Listed both in the frame's hints and in those of the buttons, so that the way back is named in
  // either place.
  const close = { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') };
  return (
    <TvDetailPageFrame
      backdrop={<TvHeroPicture headerData={headerData} look={look} />}
      hints={[{ keyLabel: 'OK', actionText: t('tvV2.hint.open') }, close]}
    >
      <TvPageHeader className={styles.header}>
        <TvTitlePicture title={look} frame="upright" width={184} height={276} cornerRadius={14} />
        <div className={styles.column}>
          <TvTitleHeading kicker={kicker} title={name} place="tv" facts={facts} />
          {failure ? (
            <TvDetailLoadFailure textWidth={SYNOPSIS_WIDTH} {...failure} onRetry={retry} />
          ) : (
            <TvDetailSynopsis text={synopsis} title={name} />
          )}
          {note}
          <TvDetailActionBar
            focus={buttons}
            actions={actions}
            hints={below ? [{ keyLabel: '▼', actionText: below }, close] : [close]}
          />
          {children}
        </div>
      </TvPageHeader>
      <TvCastRail cast={cast} isLoading={isLoading} />
      <TvRelatedRail items={related} />
    </TvDetailPageFrame>
  );
}
