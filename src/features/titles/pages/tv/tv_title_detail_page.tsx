import { useTranslation } from 'react-i18next';
import { useReminder } from '#features/agenda';
import type { TitleLink } from '#features/catalogue';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useRelatedItems } from '../../data/related_titles.ts';
import { linkToItem } from '../../data/title_view.ts';
import { type TmdbTitlePage, useTmdbTitle } from '../../data/use_tmdb_title.ts';
import { tvFilmWatchLabel } from '../../data/watch_labels.ts';
import { playlistPageOf } from '../../opener/open_title.tsx';
import { TvFilmDetailView, TvSeriesDetailView } from '../../opener/pages.ts';
import { PlayableNote } from '../../parts/playable_note.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { useTitles } from '../../titles_services.ts';
import type { TvAction } from './tv_title_actions.tsx';
import styles from './tv_title_detail_page.module.css';
import { TvTitlePage } from './tv_title_page.tsx';

/** The television's page of a title that is known by its TMDB id. It gives way to the playlist's own page. */
export function TvTitleDetailPage({ link }: { link: TitleLink }) {
  const page = useTmdbTitle(link, { searchesWidely: true });
  return page.copy ? (
    playlistPageOf({ Film: TvFilmDetailView, Series: TvSeriesDetailView }, page.copy)
  ) : (
    <UnlistedTitle page={page} />
  );
}

function UnlistedTitle({ page }: { page: TmdbTitlePage }) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const { facts, state } = page;
  const { kind, tmdbId, title } = facts;
  const isMissing = !page.canPlay && !page.isAwaited && !state.item?.isAvailableInPlaylist;
  // The reminder is offered while the title is still loading, so that the first button rarely changes.
  const reminderTitle =
    page.reminderTitle ?? (isMissing && !state.isSought && tmdbId ? { ...facts, tmdbId } : null);
  const reminder = useReminder(reminderTitle);
  const { watchLater, like, trailer } = useTitleActions('tv', page);
  const related = useRelatedItems(
    state.similarItems,
    [tmdbId],
    (item) => void titleLinks.open('title', linkToItem(item)),
  );
  const hasFailed = state.status === 'failed' || (state.status === 'notFound' && (tmdbId || !title));

  function mainAction(): TvAction | null {
    const id = 'main';
    // It keeps its place, and the focus, while the versions load.
    const isAwaited = page.isAwaited || state.isSought || state.isLoadingVersions || state.isLoadingStream;
    if (page.canPlay || isAwaited) {
      const onPress = page.canPlay ? () => void page.play() : undefined;
      return { id, label: tvFilmWatchLabel(t, page.resumeEntry), icon: 'play', isActive: true, onPress };
    }
    if (!reminderTitle) return null;
    const { label, glyph: icon, reminderOn: isActive, toggleReminder } = reminder;
    return { id, label, icon, isActive, onPress: () => void toggleReminder() };
  }
  return (
    <TvTitlePage
      title={page}
      kicker={t(kind === 'series' ? 'tvV2.detail.kickerSeries' : 'tvV2.detail.kickerMovie')}
      synopsis={facts.overview}
      failure={hasFailed ? { text: t('mediaDetail.loadError'), onRetry: () => void page.retryLoad() } : null}
      note={
        isMissing ? (
          <TvAvailabilityNote page={page} reminderOn={reminder.reminderOn} />
        ) : (
          page.canPlay && (
            <p className={styles.playable}>
              <PlayableNote page={page} />
            </p>
          )
        )
      }
      actions={[mainAction(), page.bookmark && watchLater, like, trailer]}
      cast={facts.cast}
      isLoading={state.status === 'loading'}
      related={related}
    />
  );
}

/** Says why the title cannot be watched, and until when. */
function TvAvailabilityNote({ page, reminderOn }: { page: TmdbTitlePage; reminderOn: boolean }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  function contents(): [icon: Glyph, heading: string, body: string] {
    if (page.availability === 'checking')
      return ['pending', t('mediaDetail.checking'), t('tvV2.detail.checkingBody')];
    if (reminderOn) return ['reminderOn', t('mediaDetail.reminderOn'), t('mediaDetail.remindOn')];
    const { estimatedArrival } = page.facts;
    const body = t('tvV2.detail.notInPlaylistBody');
    if (!estimatedArrival) return ['information', t('tvV2.detail.notInPlaylistTitle'), body];
    const date = formatDateLocalized('MMMd', new Date(estimatedArrival));
    return ['expected', t('tvV2.detail.arrivalTitle', { date }), body];
  }
  const [icon, heading, body] = contents();
  return (
    <div className={styles.note} role="status">
      <AppIcon glyph={icon} size={tvScaled(20)} />
      <b>{heading}</b>
      <p>{body}</p>
    </div>
  );
}
