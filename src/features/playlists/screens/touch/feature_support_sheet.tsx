/*
 * Shows a sheet that compares what playlist kinds can do. Constant tables at the top drive the
 * whole view: one maps a support status to its icon, colour and text, one picks the kinds that
 * become columns, and two list the features. The table component draws a legend from the statuses,
 * then the global features with a fixed supported mark, then a grid whose cells ask statusOf for
 * the pair of kind and feature. The result of that lookup goes to StatusMark, which turns it back
 * into an icon. No state is kept, so the content changes only with the language or these tables.
 */
import { useTranslation } from 'react-i18next';
import { InfoSheet, InfoSheetNote } from '#kit/overlays/info_sheet.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import type { PlaylistType } from '../../services/playlist.ts';
import { PLAYLIST_KINDS } from '../../services/playlist_kinds.ts';
import styles from './feature_support_sheet.module.css';

/**
 * Given both to the sheet's opener and to InfoSheet inside it, so that the two work with the same
 * height.
 */
const HEIGHT_FACTOR = 0.75;
/**
 * The order here is the order of the legend. Each text key is also the React key of its legend
 * entry, so two statuses must not share one.
 */
const STATUSES = {
  supported: { icon: 'checkCircle', colour: '#22c55e', text: 'featureSupport.supported' },
  comingSoon: { icon: 'pending', colour: '#f59e0b', text: 'featureSupport.comingSoon' },
  notSupported: { icon: 'notSupported', colour: '#ffffff40', text: 'featureSupport.notAvailable' },
} as const;
type SupportStatus = keyof typeof STATUSES;

/**
 * The order here is the order of the columns. The type check only proves that each entry is a
 * known kind, so a kind added to PlaylistType gets no column until it is listed here too.
 */
const COLUMNS = ['xtream', 'macPortal', 'm3u'] as const satisfies PlaylistType[];

/**
 * These do not depend on the playlist's kind, so they are drawn as supported without a lookup.
 * Each name is the React key and also the end of a translation key: 'nextUp' reads
 * 'featureSupport.nextUp'.
 */
const GLOBAL_FEATURES = [
  ['nextUp', 'calendar'],
  ['explorer', 'explorer'],
  ['favorites', 'favouriteOn'],
  ['moodRoulette', 'mood'],
  ['matchNotifs', 'notifications'],
] as const satisfies [name: string, icon: Glyph][];
/**
 * Each name does three jobs: it keys the row, completes the translation key, and is looked up in
 * the `lacks` of each kind. Renaming one therefore means changing the translations and those
 * entries with it.
 */
const PLAYLIST_FEATURES = [
  ['monitoring', 'monitoring'],
  ['serverInfo', 'server'],
  ['categories', 'categories'],
  ['tmdbMatching', 'film'],
  ['contentNotifs', 'contentNotifications'],
  ['channelHealth', 'channelHealth'],
  ['contentSpeed', 'contentSpeed'],
  ['channelSearch', 'search'],
  ['matchChannels', 'whereToWatch'],
] as const satisfies [name: string, icon: Glyph][];

/**
 * Kinds record only what they lack, so a feature without an entry counts as supported. If a kind's
 * `lacks` were { monitoring: 'comingSoon' }, 'monitoring' would give 'comingSoon' and 'serverInfo'
 * would give 'supported'.
 */
function statusOf(type: PlaylistType, feature: (typeof PLAYLIST_FEATURES)[number][0]) {
  // The annotation lets any feature name be looked up, even one that this kind's own `lacks` does
  // not mention.
  const lacks: { readonly [Feature in typeof feature]?: SupportStatus } = PLAYLIST_KINDS[type].lacks;
  return lacks[feature] ?? 'supported';
}

/** Tells which features work with which kind of playlist. */
export const showFeatureSupportSheet = (screen: ScreenContext) =>
  showAdaptiveSheet(screen, <FeatureSupportSheet />, { heightFactor: HEIGHT_FACTOR, maxWidth: 560 });

function FeatureSupportSheet() {
  const { t } = useTranslation();
  return (
    <InfoSheet
      icon="featureSupport"
      accent="#60a5fa"
      title={t('featureSupport.title')}
      subtitle={t('featureSupport.headerSubtitle')}
      heightFactor={HEIGHT_FACTOR}
    >
      <FeatureSupportTable />
    </InfoSheet>
  );
}

function FeatureSupportTable() {
  const { t } = useTranslation();
  return (
    <>
      <ul className={styles.legend}>
        {Object.values(STATUSES).map(({ icon, colour, text }) => (
          <li key={text}>
            <AppIcon glyph={icon} size={16} colour={colour} />
            {t(text)}
          </li>
        ))}
      </ul>
      <section className={styles.section}>
        <h3>
          <AppIcon glyph="globalFeatures" size={18} colour="#22c55e" />
          {t('featureSupport.globalFeatures')}
        </h3>
        <ul className={styles.global}>
          {GLOBAL_FEATURES.map(([name, icon]) => (
            <li key={name}>
              <StatusMark status="supported" />
              <AppIcon glyph={icon} size={18} colour="var(--veil-50)" />
              {t(`featureSupport.${name}`)}
            </li>
          ))}
        </ul>
      </section>
      <section className={styles.section}>
        <h3>
          <AppIcon glyph="playlistFeatures" size={18} colour="#60a5fa" />
          {t('featureSupport.playlistFeatures')}
        </h3>
        <table>
          <thead>
            <tr>
              <th>{t('featureSupport.feature')}</th>
              {COLUMNS.map((type) => (
                <th key={type} className={styles.kind} style={{ '--accent': PLAYLIST_KINDS[type].colour }}>
                  <b>{PLAYLIST_KINDS[type].name}</b>
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {PLAYLIST_FEATURES.map(([name, icon]) => (
              <tr key={name}>
                <th scope="row">
                  <span className={styles.feature}>
                    <AppIcon glyph={icon} size={18} colour="var(--veil-50)" />
                    {t(`featureSupport.${name}`)}
                  </span>
                </th>
                {COLUMNS.map((type) => (
                  <td key={type}>
                    <StatusMark status={statusOf(type, name)} />
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </section>
      <InfoSheetNote icon="information" text={t('featureSupport.footerNote')} />
    </>
  );
}

/**
 * The icon alone carries the meaning in a table cell, so the status text is given as the label of
 * an image for screen readers.
 */
function StatusMark({ status }: { status: SupportStatus }) {
  const { t } = useTranslation();
  const { icon, colour, text } = STATUSES[status];
  return (
    <span className={styles.mark} role="img" aria-label={t(text)}>
      <AppIcon glyph={icon} size={18} colour={colour} />
    </span>
  );
}
