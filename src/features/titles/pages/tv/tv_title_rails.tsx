/*
 * Draws the two rows below the buttons of a television title page, the cast and the related
 * titles. Both hand a titled rail a count, a key and a builder that makes the tile for an index
 * and passes on the focus node it is given. An empty list draws no rail, except that a loading
 * cast leaves its space free.
 */
import { useTranslation } from 'react-i18next';
import { type CastMember, useShownTitle } from '#features/metadata';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvTitledRail } from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvPersonTile, TvPosterTile } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TV_POSTER, titledRailHeight } from '#kit/tv_detail/tv_rail.tsx';
import type { RelatedTitle } from '../../data/related_titles.ts';
import { useTitles } from '../../titles_services.ts';

/**
 * Applied after unusable entries are dropped: of 20 people, 3 without an id, 17 remain and 14 are
 * shown.
 */
const MOST_PEOPLE = 14;
const PERSON_WIDTH = 116;
const AVATAR_SIZE = 92;

/** The people whose pages can be opened. */
export const peopleOf = (cast: readonly CastMember[] | null | undefined) =>
  (cast ?? []).filter(({ id, name }) => id && name.trim()).slice(0, MOST_PEOPLE);

/** While the cast is loading, the rail keeps its place free. */
export function TvCastRail({
  cast,
  isLoading,
}: {
  cast: readonly CastMember[] | null | undefined;
  isLoading: boolean;
}) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const people = peopleOf(cast);
  // Used for the real rail and for the empty space, so the rail below does not jump when the cast
  // arrives.
  const castHeight = AVATAR_SIZE + captionHeight({ hasDetail: true });
  if (people.length === 0)
    return isLoading ? <div style={{ height: tvScaled(titledRailHeight(castHeight)) }} /> : null;
  // The key joins id and character, so a person who is listed for two parts gets two different
  // keys.
  return (
    <TvTitledRail
      title={t('mediaDetail.cast')}
      subtitle={t('tvV2.detail.castSub')}
      count={people.length}
      itemKey={(index) => `${people[index]!.id} ${people[index]!.character}`}
      tileWidth={PERSON_WIDTH}
      rowHeight={castHeight}
      tileBuilder={(index, focusNode) => {
        const person = people[index];
        if (!person) return null;
        const { id, name, character, profileUrl } = person;
        return (
          <TvPersonTile
            name={name}
            photoUrl={profileUrl}
            part={character}
            avatarSize={AVATAR_SIZE}
            width={PERSON_WIDTH}
            focusNode={focusNode}
            onActivate={() =>
              void titleLinks.open('person', { tmdbId: id!, name, photoUrl: profileUrl ?? undefined })
            }
          />
        );
      }}
    />
  );
}

/** Titles that the active playlist does not have are dimmed. */
export function TvRelatedRail({ items }: { items: readonly RelatedTitle[] }) {
  const { t } = useTranslation();
  if (items.length === 0) return null;
  // The rail has one height for all its tiles. A single missing title therefore makes room for the
  // extra caption line under each of them.
  const hasDetail = items.some(({ isMissing }) => isMissing);
  return (
    <TvTitledRail
      title={t('vod.moreLikeThis')}
      subtitle={t('tvV2.detail.playlistFirst')}
      count={items.length}
      itemKey={(index) => items[index]!.key}
      tileWidth={TV_POSTER.width}
      rowHeight={TV_POSTER.height + captionHeight({ hasDetail })}
      tileBuilder={(index, focusNode) => {
        const item = items[index];
        return item && <TvRelatedTile item={item} focusNode={focusNode} />;
      }}
    />
  );
}

/**
 * A component of its own because useShownTitle is a hook, which must not be called from the rail's
 * builder callback.
 */
function TvRelatedTile({ item, focusNode }: { item: RelatedTitle; focusNode: FocusNode }) {
  const { t } = useTranslation();
  const shown = useShownTitle(item);
  return (
    <TvPosterTile
      look={shown}
      title={shown.name ?? ''}
      label={shown.label}
      {...TV_POSTER}
      subtitle={item.isMissing ? t('tvV2.detail.notInPlaylistShort') : null}
      dimmed={item.isMissing}
      focusNode={focusNode}
      onActivate={item.open}
    />
  );
}
