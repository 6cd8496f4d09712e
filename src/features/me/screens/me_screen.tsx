import { type ReactNode, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { openDownloadsScreen } from '#features/downloads';
import { usePlaylistLight } from '#features/playlists';
import { ProfileAvatar } from '#features/profiles';
import { openSettingsPage, type SettingsPageName, type SettingsPages, SettingsRow } from '#features/settings';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useKit } from '#kit/kit_services.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useMe } from '../me_services.ts';
import styles from './me_screen.module.css';
import { MyFavouritesPage } from './my_favourites_page.tsx';
import { showWatchLater } from './watch_later_page.tsx';

type Action = (() => unknown) | undefined;

/** What other features contribute. A row whose page or action is missing is left out. */
interface MeScreenProps {
  pages: SettingsPages;
  /** Shows itself only during a guest session. */
  guestCard: ReactNode;
  onChangeProfile: () => void;
  onChangePlaylist: Action;
  onMonitoring: Action;
  onPairTv: Action;
  onPartnerCode: Action;
}

const SETTINGS = [
  'discover',
  'videoQuality',
  'hiddenCategories',
  'clearHistory',
  'userAgent',
  'openSubtitles',
  'autoRefresh',
  'downloads',
  'notifications',
  'language',
  'tvCountry',
] as const;

const withHaptic = (act: () => unknown) => () => {
  lightHaptic();
  act();
};

/** The personal hub of the touch layout: profile, library, playlist, settings, account and help. */
export function MeScreen({ pages, guestCard, ...actions }: MeScreenProps) {
  const { t } = useTranslation();
  const { profiles, favourites } = useMe();
  const { isTvDevice } = useKit().device;
  const screen = useScreen();
  const profile = useNotifier(profiles, (p) => p.active);
  useEffect(() => void favourites.loadFavouriteVodItems(), [favourites]);

  const pageRow = (name: SettingsPageName) =>
    pages[name] &&
    !(isTvDevice && name === 'downloads') && (
      <SettingsRow
        key={name}
        name={name}
        pages={pages}
        onOpen={() => openSettingsPage(screen, pages, name)}
      />
    );
  const actionRow = (act: Action, label: string, icon: Glyph, accent: string) =>
    act && <OptionRow icon={icon} iconColour={accent} label={label} chevron onPress={withHaptic(act)} />;

  return (
    <TrackedScreen name="me">
      <PageFrame title={t('me.title')} isFlush>
        <div className={styles.list}>
          <RowPage>
            {profile && (
              <header className={styles.profile}>
                <ProfileAvatar profile={profile} radius={28} />
                <div>
                  <h2 dir="auto">{profile.name}</h2>
                  <button type="button" onClick={withHaptic(actions.onChangeProfile)}>
                    {t('profiles.switchProfile')}
                  </button>
                </div>
              </header>
            )}
            {guestCard}
            <Counters />
            <RowGroup title={t('me.myPlaylist')}>
              <MePlaylistCard onTap={actions.onMonitoring} />
              {actionRow(actions.onChangePlaylist, t('me.changePlaylist'), 'server', '#3b82f6')}
              {pageRow('playlists')}
              {actionRow(actions.onPairTv, t('pairing.pairTv'), 'television', '#06b6d4')}
            </RowGroup>
            <RowGroup title={t('me.settings')}>{SETTINGS.map(pageRow)}</RowGroup>
            <RowGroup title={t('me.account')}>
              {actionRow(
                actions.onPartnerCode,
                t('auth.partnerCodeTitle'),
                'share',
                'var(--favourite-colour)',
              )}
              {pageRow('account')}
            </RowGroup>
            <RowGroup title={t('me.help')}>
              {(['community', 'legal', 'about'] as const).map(pageRow)}
            </RowGroup>
          </RowPage>
        </div>
      </PageFrame>
    </TrackedScreen>
  );
}

function Counters() {
  const { t } = useTranslation();
  const { favourites, bookmarks, downloads, liveTv } = useMe();
  const screen = useScreen();
  const canDownload = useOffer('downloads');
  const downloadCount = useNotifier(downloads, (d) => d.downloadEntriesForUser().length);
  const favouriteCount = useNotifier(
    favourites,
    (f) => f.favouriteFilms.length + f.favouriteSeries.length + f.favouriteTeams.length,
  );
  const areFavouritesUnknown = useNotifier(favourites, (f) => f.hasFailed('titles') || f.hasFailed('teams'));
  const hasFilmData = useOffer('filmData');
  const channelCount = useNotifier(liveTv, (live) => live.favouriteChannels().length);
  const bookmarkCount = useNotifier(bookmarks, (b) => b.bookmarks.length);
  const areBookmarksUnknown = useNotifier(bookmarks, (b) => b.state.kind !== 'ready');
  const push = (page: ReactNode) => () => screen.navigator.push(page, fadeInRoute);
  return (
    <div className={styles.counters}>
      {(canDownload || downloadCount > 0) && (
        <MeQuickTile
          icon="downloads"
          accent="var(--accent-colour)"
          label={t('me.downloads')}
          count={downloadCount}
          onTap={() => openDownloadsScreen(screen)}
        />
      )}
      <MeQuickTile
        icon="favouriteOn"
        accent="var(--favourite-colour)"
        label={t('me.favorites')}
        count={favouriteCount + (hasFilmData ? 0 : channelCount)}
        isUnknown={areFavouritesUnknown}
        onTap={push(<MyFavouritesPage />)}
      />
      <MeQuickTile
        icon="watchLaterOn"
        accent="var(--warning-colour)"
        label={t('me.watchLater')}
        count={bookmarkCount}
        isUnknown={areBookmarksUnknown}
        onTap={() => showWatchLater(screen)}
      />
    </div>
  );
}

const MeQuickTile = ({
  icon,
  accent,
  label,
  count,
  isUnknown = false,
  onTap,
}: {
  icon: Glyph;
  accent: string;
  label: string;
  count: number;
  /** The list has not been loaded, so it may hold more than the device knows. */
  isUnknown?: boolean;
  onTap: () => unknown;
}) => (
  <button type="button" className={styles.counter} style={{ '--accent': accent }} onClick={withHaptic(onTap)}>
    <i>
      <AppIcon glyph={icon} size={18} />
    </i>
    <strong>{isUnknown && count === 0 ? '–' : count}</strong> <span>{label}</span>
  </button>
);

function MePlaylistCard({ onTap }: { onTap: Action }) {
  const { t } = useTranslation();
  const playlist = useNotifier(useMe().playlists, (p) => p.activePlaylist);
  const { colour, isOwn } = usePlaylistLight(playlist);
  return (
    <OptionRow
      icon="monitoring"
      iconColour={colour}
      label={playlist?.name ?? t('navigation.monitoring')}
      trailing={
        <span className={styles.status} style={{ color: colour }}>
          <i />
          {isOwn && typeof playlist?.uptime === 'number' && `${Math.round(playlist.uptime)}%`}
        </span>
      }
      chevron={!!onTap}
      onPress={onTap && withHaptic(onTap)}
    />
  );
}
