/*
 * Draws the top of the television filmography view: the wide picture behind it and the header with
 * back button, name, facts, actions and filter chips. The picture asks explorerService for the
 * details of one title and has no address until the answer comes. The header works from the person
 * it is given, and its chips send a choice through person.chooseFilter, while person.filter tells
 * which chip is selected.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvCatalogButton, TvCatalogChip } from '#kit/focus/tv_catalog_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { TvPersonAvatar } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { groupAccent } from '../../data/character_groups.ts';
import { FILMOGRAPHY_FILTERS } from '../../data/credit_lists.ts';
import { characterEyebrow, personMetaItems } from '../../data/person_texts.ts';
import { FILTER_LABELS, type TvPerson } from '../../data/use_tv_person.ts';
import { usePeople } from '../../people_services.ts';
import styles from './tv_actor_filmography_view.module.css';
import { useTvPersonLinks } from './tv_person_links.tsx';

/** Glows, and the backdrop of the person's best title once it is known. */
export function ActorHubBackdrop({
  person: { topRatedFilms, filmography, marathons },
}: {
  person: TvPerson;
}) {
  const { explorerService } = usePeople();
  const [address, setAddress] = useState<string>();
  // The first of the top rated films is preferred, then the first of the filmography. With both
  // lists empty, the empty object leaves tmdbId and kind undefined, and the effect below ends
  // without a request.
  const { tmdbId, kind } = topRatedFilms[0] ?? filmography[0] ?? {};
  useEffect(() => {
    if (!tmdbId || !kind) return;
    // Belongs to this one run of the effect. The cleanup clears it when the title changes or the
    // view goes away, so a late answer for an earlier title cannot replace the newer picture.
    let isCurrent = true;
    void explorerService
      .fetchTmdbItemDetail(tmdbId, kind)
      .then(({ item, images }) => isCurrent && setAddress(item?.backdropUrl ?? images?.backdrops[0]));
    return () => {
      isCurrent = false;
    };
  }, [explorerService, tmdbId, kind]);
  // The two colours are the accents of the first two marathons. With a single marathon the first
  // comes from its group and the second keeps the fixed value.
  return (
    <div
      className={styles.backdrop}
      style={{
        '--first': marathons.length > 0 ? groupAccent(0) : '#C7651B',
        '--second': marathons.length > 1 ? groupAccent(1) : '#1B5E3A',
      }}
    >
      <div>
        <NetworkImage address={address} alignment="top" />
      </div>
    </div>
  );
}

/** Takes the focus sections 0 to 2. */
export function ActorHubHeader({ person }: { person: TvPerson }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { openCredit, openBiography } = useTvPersonLinks(person, { isFilmographyView: true });
  const { identity, featured, biography, marathons, countOf } = person;
  const count = countOf('inPlaylist');
  const facts = [
    ...personMetaItems(t, person.profile),
    ...(count > 0 ? [t('catalog.hubCount', { count })] : []),
  ];
  // The chips for films and series appear together or not at all. With 12 films and no series both
  // are left out, while each other filter stays as long as it counts at least one credit.
  const hasBothKinds = countOf('movies') > 0 && countOf('series') > 0;
  const filters = FILMOGRAPHY_FILTERS.filter((filter) =>
    filter === 'movies' || filter === 'series' ? hasBothKinds : countOf(filter) > 0,
  );
  // Exactly one button asks for autofocus: Watch when there is a featured credit, Back otherwise.
  // Section 1 exists just in the first case, and its itemCount has to match the buttons drawn, 2
  // with a biography and 1 without.
  return (
    <>
      <div className={styles.header}>
        <TvFocusList section={0} itemCount={1}>
          {(nodeAt) => (
            <TvCatalogButton
              icon="back"
              label={t('catalog.back')}
              autofocus={!featured}
              focusNode={nodeAt(0)}
              onTap={() => close()}
            />
          )}
        </TvFocusList>
        <div className={styles.identity}>
          <TvPersonAvatar name={identity.name} photoUrl={identity.photo} size={84} />
          <div>
            {marathons[0] && <small>{characterEyebrow(t, marathons[0].characterName)}</small>}
            <h1>{identity.name}</h1>
            <p className={styles.facts}>{facts.join('  ·  ')}</p>
            {featured ? (
              <TvFocusList section={1} itemCount={biography ? 2 : 1} className={styles.actions}>
                {(nodeAt) => (
                  <>
                    <TvCatalogButton
                      autofocus
                      icon="play"
                      label={t('common.watch')}
                      focusNode={nodeAt(0)}
                      onTap={() => openCredit(featured)}
                    />
                    {biography && (
                      <TvCatalogButton
                        icon="synopsis"
                        label={t('actorFilmography.biography')}
                        focusNode={nodeAt(1)}
                        onTap={openBiography}
                      />
                    )}
                  </>
                )}
              </TvFocusList>
            ) : (
              <p className={styles.excerpt}>{biography}</p>
            )}
          </div>
        </div>
      </div>
      <TvFocusList section={2} itemCount={filters.length} className={styles.filters}>
        {(nodeAt) =>
          filters.map((filter, index) => (
            <TvCatalogChip
              key={filter}
              label={`${t(FILTER_LABELS[filter])}  ${countOf(filter)}`}
              selected={filter === person.filter}
              focusNode={nodeAt(index)}
              onTap={() => person.chooseFilter(filter)}
            />
          ))
        }
      </TvFocusList>
    </>
  );
}
