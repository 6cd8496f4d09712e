/*
 * Shows the product's milestones in a sheet, one section per version with its list of features.
 * The content is a constant table of translation keys, and the component only walks through it, so
 * the roadmap is changed by editing the table and the matching texts.
 */
import { useTranslation } from 'react-i18next';
import { InfoSheet, InfoSheetNote } from '#kit/overlays/info_sheet.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './roadmap_sheet.module.css';

/**
 * Sections appear in this order. The version doubles as the React key, so it must be unique.
 * Titles and items are key endings below community: 'v1Features.monitoring' is looked up as
 * 'community.v1Features.monitoring', and a new entry needs a text there. The icon and accent of a
 * milestone are repeated on each of its items.
 */
const MILESTONES = [
  {
    version: 'v1.0',
    title: 'currentVersion',
    accent: '#22c55e',
    icon: 'checkCircle',
    items: [
      'v1Features.monitoring',
      'v1Features.explorer',
      'v1Features.nextUp',
      'v1Features.favorites',
      'v1Features.language',
      'v1Features.notifications',
    ],
  },
  {
    version: 'v2.0',
    title: 'betaVersion',
    accent: '#a78bfa',
    icon: 'beta',
    items: [
      'v2Features.notifInbox',
      'v2Features.moodRoulette',
      'v2Features.channelHealth',
      'v2Features.calendarRedesign',
      'v2Features.matchDetail',
      'v2Features.multiPlaylist',
      'v2Features.betterUx',
    ],
  },
  {
    version: 'v3.0',
    title: 'upcomingGoals',
    accent: '#f59e0b',
    icon: 'expected',
    items: [
      'v3Features.actorPrediction',
      'v3Features.predictionNotif',
      'v3Features.availableNow',
      'v3Features.communityRanking',
    ],
  },
  {
    version: '???',
    title: 'futureGoals',
    accent: '#818cf8',
    icon: 'laterGoals',
    items: [
      'futureFeatures.player',
      'futureFeatures.providerTrust',
      'futureFeatures.community',
      'futureFeatures.epg',
      'futureFeatures.iptvEditor',
    ],
  },
] as const;

/**
 * Versions are marked left to right, so that they keep their character order in a right-to-left
 * language.
 */
export function RoadmapSheet() {
  const { t } = useTranslation();
  return (
    <InfoSheet
      icon="roadmap"
      accent="#f59e0b"
      title={t('community.roadmap')}
      subtitle={t('community.roadmapTitle')}
      heightFactor={0.85}
    >
      {MILESTONES.map(({ version, title, accent, icon, items }) => (
        <section key={version} className={styles.milestone} style={{ '--accent': accent }}>
          <h3>
            <b dir="ltr">{version}</b>
            {t(`community.${title}`)}
          </h3>
          <ul>
            {items.map((item) => (
              <li key={item}>
                <AppIcon glyph={icon} size={18} colour={accent} />
                {t(`community.${item}`)}
              </li>
            ))}
          </ul>
        </section>
      ))}
      <InfoSheetNote icon="suggestion" text={t('community.suggestion')} />
    </InfoSheet>
  );
}
