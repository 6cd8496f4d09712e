import { useTranslation } from 'react-i18next';
import { NumberedFilmCard } from '#features/collections';
import type { FilmographyCredit } from '#features/metadata';
import { TvCatalogButton } from '#kit/focus/tv_catalog_controls.tsx';
import { TvFocusList, TvFocusScope, useTvFocusSectionChain } from '#kit/focus/tv_focus_list.tsx';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { CharacterGroup } from '../../data/character_groups.ts';
import { firstPlayable, marathonSummary } from '../../data/marathons.ts';
import { useIsAtHome } from '../../data/use_credits.ts';
import { PosterSpread } from '../poster_spread.tsx';
import { HubRow } from './hub_row.tsx';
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
  const { close } = useRoute();
  const isAtHome = useIsAtHome();
  const chain = useTvFocusSectionChain();
  return (
    <TvMagnified>
      <TvFocusScope chain={chain}>
        <div className={styles.page} style={{ '--page-accent': accent }}>
          <TvFocusList section={0} itemCount={1} className={styles.back}>
            {(nodeAt) => (
              <TvCatalogButton
                icon="back"
                label={t('catalog.back')}
                focusNode={nodeAt(0)}
                onTap={() => close()}
              />
            )}
          </TvFocusList>
          <header className={styles.head}>
            <PosterSpread group={group} height={150} step={26} angle={0.1} />
            <div>
              <small>{t('actorFilmography.marathon')}</small>
              <h1>{t('actorFilmography.sagaOf', { name: group.title })}</h1>
              <p>{marathonSummary(t, group, isAtHome)}</p>
              <TvFocusList section={1} itemCount={1}>
                {(nodeAt) => (
                  <TvCatalogButton
                    autofocus
                    icon="play"
                    label={t('actorFilmography.start')}
                    focusNode={nodeAt(0)}
                    onTap={() => onPlay(firstPlayable(group, isAtHome))}
                  />
                )}
              </TvFocusList>
            </div>
          </header>
          <HubRow
            section={2}
            title={t('actorFilmography.inOrder')}
            items={group.credits}
            itemWidth={105}
            itemHeight={196}
          >
            {(credit, index, focusNode) => (
              <NumberedFilmCard
                credit={credit}
                number={index + 1}
                accentColour={accent}
                available={isAtHome(credit)}
                focusNode={focusNode}
                onTap={() => onPlay(credit)}
              />
            )}
          </HubRow>
        </div>
      </TvFocusScope>
    </TvMagnified>
  );
}
