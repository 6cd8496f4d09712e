/*
 * Builds a person's television page: a header with portrait, facts and buttons, then a rail for
 * each kind of content. Header and rails draw from the same person object of useTvPerson, so
 * choosing a filter in either place changes the same person.filter. Loading and failure do not
 * replace the page; the header is drawn in each state, and a failure appears between it and the
 * rails. TvActorPage holds the focus handle of the header's button list, which lets the retry
 * action move the focus there.
 */
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { PersonLink } from '#features/catalogue';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvKeyHintArea } from '#kit/focus/tv_key_hints.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { deepTint } from '#kit/tv_detail/title_art.ts';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import {
  TvDetailLoadFailure,
  TvDetailPageFrame,
  TvPageHeader,
  TvTitledRail,
} from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvClampedText, TvMetaLine } from '#kit/tv_detail/tv_detail_texts.tsx';
import { TvPersonAvatar, TvPosterTile } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TV_POSTER } from '#kit/tv_detail/tv_rail.tsx';
import { TvChoiceChip } from '#kit/tv_dialogs/tv_rows.tsx';
import { groupAccent, keyOfGroup } from '../../data/character_groups.ts';
import { distinctCharacters, FILMOGRAPHY_FILTERS, keyOfRole } from '../../data/credit_lists.ts';
import { personMetaItems, titleWithYear } from '../../data/person_texts.ts';
import { FILTER_LABELS, type TvPerson, useTvPerson } from '../../data/use_tv_person.ts';
import styles from './tv_actor_page.module.css';
import {
  TvCareerTimelineEntry,
  TvCharacterCard,
  TvCollaboratorCard,
  TvSagaCard,
} from './tv_person_cards.tsx';
import { useTvPersonLinks } from './tv_person_links.tsx';

/** Each row keeps its number, so that one which appears or disappears does not move the focus. */
const LONGEST_BUTTON_TITLE = 30;
/**
 * In characters. A biography of 180 gets no button of its own, while one of 181 gets the chip that
 * opens it.
 */
const SHORT_BIOGRAPHY = 180;

export function TvActorPage({ link }: { link: PersonLink }) {
  const { t } = useTranslation();
  const person = useTvPerson(link);
  // Created here and not in ActorHeader, because the retry action of the failure block, which
  // stands outside the header, needs it as well.
  const header = useListFocus();
  const { length: marathonCount } = person.marathons;
  // Without marathons both ends of the gradient have fixed colours. One marathon sets the first
  // end, and a second marathon sets the other end too.
  const first = deepTint(marathonCount > 0 ? groupAccent(0) : '#C7651B');
  const second = deepTint(marathonCount > 1 ? groupAccent(1) : '#1B5E3A');
  return (
    <TvDetailPageFrame
      backdrop={
        <div
          className={styles.band}
          style={{ background: `linear-gradient(110deg, ${first}, #1a1a22, ${second})` }}
        />
      }
      hints={[
        { keyLabel: 'OK', actionText: t('tvV2.hint.open') },
        { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') },
      ]}
    >
      <ActorHeader person={person} buttons={header} />
      {person.problem && (
        <div className={styles.failure}>
          <TvDetailLoadFailure
            text={t('mediaDetail.loadError')}
            retryLabel={t('common.tryAgain')}
            textWidth={700}
            onRetry={() => {
              // The failure block disappears once the problem is cleared, and its button with it.
              // Moving the focus to the header first keeps it on something that remains.
              header.requestFocus();
              person.retry();
            }}
          />
        </div>
      )}
      <ActorRows person={person} />
    </TvDetailPageFrame>
  );
}

function ActorHeader({ person, buttons }: { person: TvPerson; buttons: ListFocus }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { openCredit, openBiography } = useTvPersonLinks(person);
  const { identity, featured, biography, titles } = person;
  // The first button is drawn in each state, so autofocus has a target. With a featured credit it
  // opens that credit, during loading it is a Watch button without an action, and otherwise it
  // goes back. The object is spread after icon="play", so the last case can replace the icon while
  // the other two keep it.
  const mainButton = featured
    ? {
        label: t('tvV2.detail.watchTitle', { title: shortened(featured.title) }),
        onPressed: () => openCredit(featured),
      }
    : person.isLoading
      ? { label: t('common.watch') }
      : { label: t('catalog.back'), icon: 'back' as const, onPressed: () => close() };
  // The two count chips also work as filters and need at least one title. The id becomes the React
  // key and is split off before the remaining fields are spread into the chip.
  const chips = [
    ...(titles.length > 0 ? (['inPlaylist', 'all'] as const) : []).map((filter) => ({
      id: filter,
      label: t(`tvV2.detail.${filter}Count`, { count: person.countOf(filter) }),
      selected: person.filter === filter,
      onActivate: () => person.chooseFilter(filter),
    })),
    ...(biography.length > SHORT_BIOGRAPHY
      ? [
          {
            id: 'biography',
            label: t('actorFilmography.biography'),
            selected: false,
            onActivate: openBiography,
          },
        ]
      : []),
  ];
  return (
    <TvPageHeader className={styles.header}>
      <TvPersonAvatar name={identity.name} photoUrl={identity.photo} size={200} />
      <div className={styles.about}>
        <h1>{identity.name}</h1>
        <TvMetaLine
          parts={[
            ...personMetaItems(t, person.profile),
            titles.length > 0 ? t('tvV2.detail.titlesCount', { count: titles.length }) : null,
          ]}
        />
        <TvClampedText text={biography} maxLines={2} fontSize={17} lineHeight={1.4} width={820} />
        <TvKeyHintArea
          hints={[
            { keyLabel: 'OK', actionText: t('tvV2.hint.open') },
            ...(titles.length > 0 ? [{ keyLabel: '▼', actionText: t('tvV2.detail.hintMore') }] : []),
          ]}
        >
          <TvFocusList focus={buttons} className={styles.buttons}>
            <TvButton primary autofocus icon="play" {...mainButton} />
            {chips.map(({ id, ...chip }) => (
              <TvChoiceChip key={id} {...chip} />
            ))}
          </TvFocusList>
        </TvKeyHintArea>
      </div>
    </TvPageHeader>
  );
}

/**
 * Up to 30 characters stay whole. A title of 31 is cut to its first 29, trimmed so that no space
 * stands before the ellipsis, and ends up with 30 characters or fewer.
 */
const shortened = (title: string) =>
  title.length > LONGEST_BUTTON_TITLE ? `${title.slice(0, LONGEST_BUTTON_TITLE - 1).trim()}…` : title;

/**
 * Rails without content are left out, and characters need at least two entries. The rail of titles
 * depends on person.titles and not on allShown, so its filter chips remain when the chosen filter
 * matches nothing and the viewer can pick another.
 */
function ActorRows({ person }: { person: TvPerson }) {
  const { t } = useTranslation();
  const { openCredit, openMarathon, openSharedFilms } = useTvPersonLinks(person);
  // isAtHome is handed directly to Array.filter below, which also passes an index and the array,
  // so its result must depend on the credit alone. A marathon of 5 credits with 3 at home gives
  // the card an inPlaylistCount of 3.
  const {
    marathons,
    knownShown,
    timeline,
    allShown,
    frequentCollaborators: duos,
    isAtHome,
    isMissing,
  } = person;
  // Known credits come before the titles in the joined list, and a credit may stand in both. The
  // tiles read character without a null check, so distinctCharacters must return only credits that
  // have one.
  const characters = distinctCharacters([...person.known, ...person.titles]);
  // Tiles look up their entry by index, and each rail's count is the length of the same list, so
  // the entry exists. The keys come from the content, such as a role, a group, or a collaborator's
  // id and name joined, so a tile can be recognised when a filter change moves it to another
  // index.
  return (
    <>
      {marathons.length > 0 && (
        <TvTitledRail
          title={t('actorFilmography.marathons')}
          subtitle={t('tvV2.detail.marathonsSub')}
          count={marathons.length}
          itemKey={(index) => keyOfGroup(marathons[index]!)}
          tileWidth={420}
          rowHeight={176}
          tileBuilder={(index, focusNode) => (
            <TvSagaCard
              saga={marathons[index]!}
              accent={groupAccent(index)}
              inPlaylistCount={marathons[index]!.credits.filter(isAtHome).length}
              focusNode={focusNode}
              onActivate={() => openMarathon(index)}
            />
          )}
        />
      )}
      {knownShown.length > 0 && (
        <TvTitledRail
          title={t('actorFilmography.mostKnown')}
          count={knownShown.length}
          itemKey={(index) => keyOfRole(knownShown[index]!)}
          tileWidth={TV_POSTER.width}
          rowHeight={TV_POSTER.height + captionHeight({ hasDetail: true })}
          tileBuilder={(index, focusNode) => {
            // A missing credit is dimmed, and its subtitle says so in place of the character's
            // name, but it can still be activated. The row height reserves a detail line for this
            // subtitle; the rail of titles further down has no subtitles and reserves none.
            const credit = knownShown[index]!;
            return (
              <TvPosterTile
                {...TV_POSTER}
                look={lookOf(credit)}
                title={credit.title}
                subtitle={isMissing(credit) ? t('tvV2.detail.notInPlaylistShort') : credit.character}
                dimmed={isMissing(credit)}
                focusNode={focusNode}
                onActivate={() => openCredit(credit)}
              />
            );
          }}
        />
      )}
      {timeline.length > 0 && (
        <TvTitledRail
          title={t('actorFilmography.careerTimeline')}
          subtitle={t('tvV2.detail.timelineSub')}
          count={timeline.length}
          itemKey={(index) => keyOfRole(timeline[index]!)}
          tileWidth={124}
          rowHeight={192 + captionHeight()}
          spacing={0}
          tileBuilder={(index, focusNode) => (
            <TvCareerTimelineEntry
              credit={timeline[index]!}
              isMissing={isMissing(timeline[index]!)}
              isFirst={index === 0}
              isLast={index === timeline.length - 1}
              focusNode={focusNode}
              onActivate={() => openCredit(timeline[index]!)}
            />
          )}
        />
      )}
      {characters.length >= 2 && (
        <TvTitledRail
          title={t('actorFilmography.characters')}
          count={characters.length}
          itemKey={(index) => keyOfRole(characters[index]!)}
          tileWidth={250}
          rowHeight={84}
          tileBuilder={(index, focusNode) => (
            <TvCharacterCard
              title={characters[index]!.character!.trim()}
              subtitle={titleWithYear(characters[index]!, ' · ')}
              focusNode={focusNode}
              onActivate={() => openCredit(characters[index]!)}
            />
          )}
        />
      )}
      {person.titles.length > 0 && (
        <TvTitledRail
          title={t('catalog.all')}
          subtitle={String(allShown.length)}
          above={
            <TvFocusList className={styles.filters}>
              {FILMOGRAPHY_FILTERS.map((filter) => (
                <TvChoiceChip
                  key={filter}
                  label={t(FILTER_LABELS[filter])}
                  selected={filter === person.filter}
                  onActivate={() => person.chooseFilter(filter)}
                />
              ))}
            </TvFocusList>
          }
          count={allShown.length}
          itemKey={(index) => keyOfRole(allShown[index]!)}
          tileWidth={TV_POSTER.width}
          rowHeight={TV_POSTER.height + captionHeight()}
          tileBuilder={(index, focusNode) => (
            <TvPosterTile
              {...TV_POSTER}
              look={lookOf(allShown[index]!)}
              title={allShown[index]!.title}
              dimmed={isMissing(allShown[index]!)}
              focusNode={focusNode}
              onActivate={() => openCredit(allShown[index]!)}
            />
          )}
        />
      )}
      {duos.length > 0 && (
        <TvTitledRail
          title={t('actorFilmography.duos')}
          subtitle={t('tvV2.detail.duosSub')}
          count={duos.length}
          itemKey={(index) => `${duos[index]!.id} ${duos[index]!.name}`}
          tileWidth={280}
          rowHeight={92}
          tileBuilder={(index, focusNode) => (
            <TvCollaboratorCard
              collaborator={duos[index]!}
              focusNode={focusNode}
              onActivate={() => openSharedFilms(duos[index]!)}
            />
          )}
        />
      )}
    </>
  );
}
