/*
 * Builds the television view of one person's filmography. useTvPerson loads the person from the
 * link, and the view shows a spinner, an error with a retry button, or the content. The content is
 * one lazy grid of credits: the person's header and the rows above are passed as its header and
 * the collaborators as its footer, so they share one scroller. A single focus chain spans these
 * parts, and their section numbers rise from top to bottom.
 */
import type { FocusEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { PersonLink } from '#features/catalogue';
import { animateScroll, ensureVisible } from '#kit/focus/ensure_visible.ts';
import { TvCatalogButton } from '#kit/focus/tv_catalog_controls.tsx';
import { TvFocusScope, useTvFocusSectionChain } from '#kit/focus/tv_focus_list.tsx';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { groupAccent } from '../../data/character_groups.ts';
import { firstPlayable, marathonSummary } from '../../data/marathons.ts';
import { type TvPerson, useTvPerson } from '../../data/use_tv_person.ts';
import { ActorHubBackdrop, ActorHubHeader } from './actor_hub_header.tsx';
import { CharacterCard, CreditPosterCard, DuoCard, MarathonCard } from './hub_cards.tsx';
import { HUB_MARGIN, HubHeading, HubRow } from './hub_row.tsx';
import styles from './tv_actor_filmography_view.module.css';
import { TvCareerTimelineEntry } from './tv_person_cards.tsx';
import { useTvPersonLinks } from './tv_person_links.tsx';

/**
 * Goes on from the person's header, which takes 0 to 2. The numbers rise in the order in which the
 * sections stand on the page, and a row without items leaves its number unused instead of shifting
 * those after it. A new row needs a number that fits its place.
 */
const SECTION = { marathons: 3, known: 4, timeline: 5, characters: 6, all: 7, duos: 8 };

export function TvActorFilmographyView({ link }: { link: PersonLink }) {
  const { t } = useTranslation();
  // Loading is tested before the problem, so the spinner takes the place of the error whenever
  // isLoading is set.
  const person = useTvPerson(link);
  return (
    <TvMagnified>
      <div className={styles.page}>
        {person.isLoading ? (
          <div className={styles.centre}>
            <Spinner size={36} stroke={2} colour="var(--accent-colour)" label={t('common.loading')} />
          </div>
        ) : person.problem ? (
          <div className={styles.centre}>
            <AppIcon glyph="error" size={tvScaled(28)} colour="#fff6" />
            <p role="alert">{t('mediaDetail.loadError')}</p>
            <TvCatalogButton autofocus icon="retry" label={t('common.tryAgain')} onTap={person.retry} />
          </div>
        ) : (
          <Filmography person={person} />
        )}
      </div>
    </TvMagnified>
  );
}

/** The header is a direct child of the grid's scroller. */
const scrollToTop = ({ currentTarget }: FocusEvent) =>
  animateScroll(currentTarget.parentElement!, { top: 0 }, 350);

/**
 * The header element has to stay at the top level of the fragment given to the grid, since
 * scrollToTop takes its parent as the scroller; with a wrapper in between, the wrapper would be
 * scrolled instead. React's onFocus bubbles, so focus on a button inside the header is enough to
 * trigger it.
 */
function Filmography({ person }: { person: TvPerson }) {
  const { t } = useTranslation();
  // LazyGrid gets scaled sizes, while CreditPosterCard takes design units, so the cell's width is
  // divided by the scale again: a cell of 210 at scale 2 gives 105.
  const scale = useTvScaleFactor();
  const chain = useTvFocusSectionChain();
  const { openCredit, openSharedFilms } = useTvPersonLinks(person, { isFilmographyView: true });
  // The grid's itemCount is the length of this list, so an index passed to itemBuilder points at
  // an existing credit and the non-null assertions hold.
  const { allShown } = person;
  return (
    <TvFocusScope chain={chain}>
      <ActorHubBackdrop person={person} />
      <LazyGrid
        section={SECTION.all}
        columns={7}
        aspectRatio={2 / 3}
        textHeight={40 * scale}
        mainSpacing={10 * scale}
        crossSpacing={14 * scale}
        padding={{ horizontal: HUB_MARGIN * scale, top: 16 * scale, bottom: 0 }}
        itemCount={allShown.length}
        itemBuilder={(index, focusNode, cell) => (
          <CreditPosterCard
            credit={allShown[index]!}
            inPlaylist={person.isAtHome(allShown[index]!)}
            width={cell.width / scale}
            focusNode={focusNode}
            onActivate={() => openCredit(allShown[index]!)}
          />
        )}
        header={
          <>
            {/* biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside */}
            <header className={styles.top} onFocus={scrollToTop}>
              <ActorHubHeader person={person} />
            </header>
            <RowsAboveGrid person={person} />
          </>
        }
        footer={
          <div className={styles.footer}>
            <HubRow
              section={SECTION.duos}
              title={t('actorFilmography.duos')}
              items={person.frequentCollaborators}
              itemWidth={96}
              itemHeight={120}
              gap={12}
            >
              {(collaborator, _, focusNode) => (
                <DuoCard
                  collaborator={collaborator}
                  focusNode={focusNode}
                  onActivate={() => openSharedFilms(collaborator)}
                />
              )}
            </HubRow>
          </div>
        }
      />
    </TvFocusScope>
  );
}

/**
 * Fills the space between the person's header and the grid, with sizes in design units because
 * HubRow scales them. The heading of the grid comes last here, as the grid's cells follow
 * directly, and it is left out when no title is shown.
 */
function RowsAboveGrid({ person }: { person: TvPerson }) {
  const { t } = useTranslation();
  // openMarathon takes an index and not a group, so the row has to show person.marathons whole and
  // in its own order; otherwise a card would open a different marathon.
  const { openCredit, openMarathon } = useTvPersonLinks(person, { isFilmographyView: true });
  const { timeline, characterGroups, allShown, isAtHome } = person;
  // A single character group is suppressed by passing an empty list, for which HubRow draws
  // nothing; two groups are enough for the row. Timeline entries learn from their index whether
  // they are first or last, so a lone entry is both. Activating a character opens the credit that
  // firstPlayable picks from the group.
  return (
    <div>
      <HubRow
        showsCount
        section={SECTION.marathons}
        title={t('actorFilmography.marathons')}
        items={person.marathons}
        itemWidth={332}
        itemHeight={160}
      >
        {(group, index, focusNode) => (
          <MarathonCard
            group={group}
            accent={groupAccent(index)}
            summary={marathonSummary(t, group, isAtHome)}
            focusNode={focusNode}
            onActivate={() => openMarathon(index)}
          />
        )}
      </HubRow>
      <HubRow
        showsCount
        section={SECTION.known}
        title={t('actorFilmography.mostKnown')}
        items={person.knownShown}
        itemWidth={105}
        itemHeight={190}
      >
        {(credit, _, focusNode) => (
          <CreditPosterCard
            credit={credit}
            inPlaylist={isAtHome(credit)}
            focusNode={focusNode}
            onActivate={() => openCredit(credit)}
          />
        )}
      </HubRow>
      <HubRow
        section={SECTION.timeline}
        title={t('actorFilmography.careerTimeline')}
        items={timeline}
        itemWidth={116}
        itemHeight={214}
        gap={0}
      >
        {(credit, index, focusNode) => (
          // biome-ignore lint/a11y/noStaticElementInteractions: it watches the entry inside
          <div
            data-scrolls-itself
            onFocus={({ currentTarget }) => ensureVisible(currentTarget, { alignment: 0.2, durationMs: 250 })}
          >
            <TvCareerTimelineEntry
              credit={credit}
              inPlaylist={isAtHome(credit)}
              isFirst={index === 0}
              isLast={index === timeline.length - 1}
              focusNode={focusNode}
              onActivate={() => openCredit(credit)}
            />
          </div>
        )}
      </HubRow>
      <HubRow
        section={SECTION.characters}
        title={t('actorFilmography.characters')}
        items={characterGroups.length >= 2 ? characterGroups : []}
        itemWidth={105}
        itemHeight={160}
        gap={12}
      >
        {(group, _, focusNode) => (
          <CharacterCard
            group={group}
            focusNode={focusNode}
            onActivate={() => openCredit(firstPlayable(group, isAtHome))}
          />
        )}
      </HubRow>
      {allShown.length > 0 && <HubHeading title={t('catalog.hubAll')} count={allShown.length} />}
    </div>
  );
}
