/*
 * Shows a person's career as a series of credits with picture and year, as a column on wide pages
 * and as a horizontal rail otherwise. `careerTimeline` selects and orders the entries from the
 * filmography, and both layouts draw that same list and open a credit on tap.
 */
import { useTranslation } from 'react-i18next';
import type { FilmographyCredit } from '#features/metadata';
import { PressableCard, Rail, useRailSpace } from '#features/posters';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { careerTimeline, keyOfRole } from '../../data/credit_lists.ts';
import { titleWithYear } from '../../data/person_texts.ts';
import { useIsMissing, useOpenCredit } from '../../data/use_credits.ts';
import { CreditPicture } from '../credit_picture.tsx';
import styles from './career_timeline.module.css';
import { PageSection } from './page_parts.tsx';

/**
 * With three entries or fewer the whole section disappears, heading included.
 */
const FEWEST_ENTRIES = 4;
/** More entries than this do not fit the wide list. */
const ENTRIES_IN_VIEW = 5;

export function CareerTimeline({
  filmography,
  isWide,
}: {
  filmography: readonly FilmographyCredit[];
  isWide: boolean;
}) {
  const { t } = useTranslation();
  const isMissing = useIsMissing();
  const openCredit = useOpenCredit();
  const space = useRailSpace({ gap: 0, top: 0, bottom: 0 });
  const entries = careerTimeline(filmography);
  // Must stay below the hooks: returning before them would change the number of hooks between
  // renders once the filmography grows.
  if (entries.length < FEWEST_ENTRIES) return null;
  // Five entries leave `data-overflows` unset and a sixth sets it, so the stylesheet can treat a
  // scrolling column differently. Indexes are enough as keys because the rows hold no state here.
  if (isWide)
    return (
      <PageSection title={t('actorFilmography.careerTimeline')}>
        <div className={styles.column} data-overflows={entries.length > ENTRIES_IN_VIEW || undefined}>
          {entries.map((credit, index) => (
            <PressableCard
              key={index}
              className={styles.row}
              label={titleWithYear(credit)}
              onTap={() => openCredit(credit)}
            >
              <CreditPicture credit={credit} width={62} height={93} radius={8} isDimmed={isMissing(credit)} />
              <span>
                <b>{credit.year}</b>
                <span dir="auto">{credit.title}</span>
              </span>
            </PressableCard>
          ))}
        </div>
      </PageSection>
    );
  // Adds a haptic tick for the rail. The wide rows call `openCredit` directly and give none.
  const open = (credit: FilmographyCredit) => {
    lightHaptic();
    openCredit(credit);
  };
  return (
    <PageSection title={t('actorFilmography.careerTimeline')} subtitle={t('actorFilmography.careerSub')}>
      <Rail items={entries} keyOf={keyOfRole} itemWidth={88} itemHeight={160} {...space}>
        {(credit) => (
          <PressableCard className={styles.step} label={titleWithYear(credit)} onTap={() => open(credit)}>
            <CreditPicture credit={credit} width={76} height={114} radius={8} isDimmed={isMissing(credit)} />
            <i />
            {credit.year}
          </PressableCard>
        )}
      </Rail>
    </PageSection>
  );
}
