/*
 * Shows a title reached through a link on the television. The result of useTmdbTitle picks the
 * branch: once it holds a playlist copy, the film or series view of that copy takes over, and
 * until then UnlistedTitle fills the shared TvTitlePage. The main button and the note above it
 * both follow the same availability value, so a change to the cases of one usually needs the same
 * change in the other. The reminder is read once, in UnlistedTitle, and its state is handed down
 * to the note.
 */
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

/**
 * Draws a title without a playlist copy. It can still turn out to be playable, in which case
 * page.play starts it and the note tells about the playable item instead of the reason for its
 * absence.
 */
function UnlistedTitle({ page }: { page: TmdbTitlePage }) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const { availability, facts, state, reminderTitle } = page;
  const { kind, tmdbId } = facts;
  // Called even when reminderTitle is missing, because hooks have to run in the same order on each
  // render. mainAction then ignores the result.
  const reminder = useReminder(reminderTitle);
  const { watchLater, like, trailer } = useTitleActions('tv', page);
  const related = useRelatedItems(
    page.similarItems,
    [tmdbId],
    (item) => void titleLinks.open('title', linkToItem(item)),
  );
  const canPlay = availability === 'playable';

  // Picks the first button by availability: play, wait, retry or reminder. They all carry the id
  // 'main', which the action bar uses both as the React key and to remember the focused button, so
  // the focus stays put while the button changes its meaning.
  function mainAction(): TvAction | null {
    const id = 'main';
    if (canPlay) {
      const label = tvFilmWatchLabel(t, page.resumeEntry);
      return { id, label, icon: 'play', isActive: true, onPress: () => void page.play() };
    }
    // The button keeps its place, and the focus, until it is known what it does.
    if (availability === 'loading')
      return { id, label: t('mediaDetail.checking'), icon: 'pending', onPress: undefined };
    // A failed load and an unknown title get the same retry button. Only the note tells them
    // apart.
    if (availability === 'failed' || availability === 'notFound')
      return {
        id,
        label: t('common.retry'),
        icon: 'retry',
        isActive: true,
        onPress: () => void page.retryLoad(),
      };
    // What is left cannot be played or retried, so a reminder is the one thing to offer. Without
    // reminderTitle the action bar drops the null and the next button comes first.
    if (!reminderTitle) return null;
    const { label, glyph: icon, reminderOn: isActive, toggleReminder } = reminder;
    return { id, label, icon, isActive, onPress: () => void toggleReminder() };
  }
  return (
    <TvTitlePage
      title={page}
      kicker={t(kind === 'series' ? 'tvV2.detail.kickerSeries' : 'tvV2.detail.kickerMovie')}
      synopsis={facts.overview}
      failure={null}
      note={
        canPlay ? (
          <p className={styles.playable}>
            <PlayableNote page={page} />
          </p>
        ) : (
          <TvAvailabilityNote page={page} reminderOn={reminder.reminderOn} />
        )
      }
      actions={[mainAction(), tmdbId ? watchLater : null, like, trailer]}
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
  // The order of the checks is the priority of the messages. Loading, failures and a missing
  // stream come before the reminder, so a reminder that is on does not hide them.
  function contents(): [icon: Glyph, heading: string, body: string | null] {
    const { availability, facts, reminderTitle } = page;
    if (availability === 'loading')
      return ['pending', t('mediaDetail.checking'), t('tvV2.detail.checkingBody')];
    if (availability === 'failed') return ['loadFailed', t('mediaDetail.loadError'), null];
    if (availability === 'notFound') return ['loadFailed', t('mediaDetailExtra.mediaNotFound'), null];
    if (availability === 'streamless') return ['information', t('mediaDetail.streamUnavailable'), null];
    if (reminderOn) return ['reminderOn', t('mediaDetail.reminderOn'), t('mediaDetail.remindOn')];
    const { estimatedArrival } = facts;
    // Falsy without reminderTitle, and then no paragraph is drawn. The main button is absent in
    // that case too.
    const body = reminderTitle && t('tvV2.detail.notInPlaylistBody');
    // Stands before the arrival date, so a title of unknown availability gets no date even when
    // the facts contain one.
    if (availability === 'unknown') return ['information', t('tvV2.detail.notFoundTitle'), body];
    if (!estimatedArrival) return ['information', t('tvV2.detail.notInPlaylistTitle'), body];
    const date = formatDateLocalized('MMMd', new Date(estimatedArrival));
    return ['expected', t('tvV2.detail.arrivalTitle', { date }), body];
  }
  const [icon, heading, body] = contents();
  return (
    <div className={styles.note} role="status">
      <AppIcon glyph={icon} size={tvScaled(20)} />
      <b>{heading}</b>
      {body && <p>{body}</p>}
    </div>
  );
}
