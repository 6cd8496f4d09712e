/*
 * Opens and draws the page of one character group: a header with a fan of posters and a start or
 * resume button, then its films in numbered order. `useOpenGroup` is the way in: it prepares a
 * copy of the group, picks the accent from the index and pushes the page on the navigator. The
 * page then works from that fixed copy, while the hooks for availability and progress are read as
 * it renders.
 */
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { PressableCard } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatDuration, formatLine } from '#kit/theme/formats.ts';
import { type CharacterGroup, groupAccent, shortTitle } from '../../data/character_groups.ts';
import { marathonSummary, resumeTimeLabel } from '../../data/marathons.ts';
import { useIsAtHome, useIsMissing, useMarathonEntry, useOpenCredit } from '../../data/use_credits.ts';
import { usePeople } from '../../people_services.ts';
import { CreditPicture } from '../credit_picture.tsx';
import { PosterSpread } from '../poster_spread.tsx';
import styles from './actor_group_page.module.css';
import {
  CreditAvailabilityBadge,
  ListRow,
  PageSection,
  ScrollingPage,
  useIsWidePage,
} from './page_parts.tsx';

/**
 * At scale 1 a poster 350 high is 0.66 × 350 = 231 wide, so a step of 94 leaves an overlap of 137.
 * The turn between neighbours is 0.08 radians, and five posters run from -0.16 to 0.16.
 */
const WIDE_FAN = { most: 5, height: 350, step: 94, angle: 0.08 };
/**
 * Leaves out `most`, so PosterSpread falls back to its default of 4 posters.
 */
const COMPACT_FAN = { height: 188, step: 44, angle: 0.12 };

/** `index` is the group's position in its row, which decides its colour. */
export function useOpenGroup() {
  // The navigator is read here because hooks may not run inside the returned tap handler.
  const { navigator } = usePeople();
  return (group: CharacterGroup, index: number) => {
    lightHaptic();
    // This page does not follow the backend's matching, so a progress ring would never end here.
    const credits = group.credits.map((credit) => ({ ...credit, isChecking: false }));
    // Pushes a copy, so the caller's group and credits keep their own `isChecking`. With that flag
    // false, the availability badge on the page shows either a check mark or nothing.
    void navigator.push(
      <ActorGroupPage group={{ ...group, credits }} accent={groupAccent(index)} />,
      fadeInRoute,
    );
  };
}

function ActorGroupPage({ group, accent }: { group: CharacterGroup; accent: string }) {
  const { t } = useTranslation();
  const isWide = useIsWidePage();
  const isAtHome = useIsAtHome();
  const isMissing = useIsMissing();
  const openCredit = useOpenCredit();
  // The film to open from the header button, with the position in it. A null position means
  // starting, and any number, 0 included, means resuming.
  const { credit: next, positionMs } = useMarathonEntry(group);
  // Built once for either layout: cards with large pictures when wide, list rows otherwise. The
  // number shown is the index plus one, so the order of `group.credits` is the order of viewing
  // presented to the user.
  const films = group.credits.map((credit, index) => {
    const { title, year, runtime } = credit;
    // A missing or zero runtime skips `formatDuration`, so no duration text is made for it.
    const facts = formatLine([year, runtime && formatDuration(t, runtime)]);
    return isWide ? (
      <PressableCard
        key={index}
        liftOnHover
        className={styles.tile}
        label={title}
        onTap={() => openCredit(credit)}
      >
        <CreditPicture credit={credit} width={196} height={294} radius={14} />
        <span className={styles.numberBadge}>{index + 1}</span>
        <CreditAvailabilityBadge credit={credit} />
        <b dir="auto" style={{ opacity: isMissing(credit) ? 0.55 : 1 }}>
          {title}
        </b>
        <small>{facts}</small>
      </PressableCard>
    ) : (
      <ListRow
        key={index}
        title={title}
        isDimmed={isMissing(credit)}
        onTap={() => openCredit(credit)}
        leading={
          <>
            <span className={styles.number}>{index + 1}</span>
            <CreditPicture credit={credit} width={52} height={78} radius={8} />
          </>
        }
      >
        <span>
          {facts}
          <CreditAvailabilityBadge inline credit={credit} />
        </span>
      </ListRow>
    );
  });
  // The band behind the header uses the first credit, so a group must hold at least one; the `!`
  // merely silences the type check. The resume button opens `next`, which need not be that first
  // film.
  return (
    <ScrollingPage accent={accent}>
      <div className={styles.band}>
        <TitlePicture title={lookOf(group.credits[0]!)} frame="ground" />
      </div>
      <div className={isWide ? styles.wide : styles.compact}>
        <header className={styles.header}>
          <PosterSpread group={group} {...(isWide ? WIDE_FAN : COMPACT_FAN)} />
          <div className={styles.about}>
            <small>{t('actorFilmography.marathon')}</small>
            <h1>{t('actorFilmography.sagaOf', { name: group.title })}</h1>
            <p>{marathonSummary(t, group, isAtHome)}</p>
            <button type="button" className={styles.resume} onClick={() => openCredit(next)}>
              <AppIcon glyph="play" size="1.7em" />
              <span>
                <b>
                  {positionMs === null
                    ? t('actorFilmography.start')
                    : t('actorFilmography.resumeAt', { time: resumeTimeLabel(t, positionMs) })}
                </b>
                <span>{shortTitle(next.title)}</span>
              </span>
            </button>
          </div>
        </header>
        <PageSection title={t('actorFilmography.inOrder')}>
          <div className={styles.films}>{films}</div>
        </PageSection>
      </div>
    </ScrollingPage>
  );
}
