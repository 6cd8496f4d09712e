import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { isDaytime } from '#features/agenda';
import { spanMinutes, type WatchProgressItem } from '#features/library';
import { liveChannelLogo } from '#features/live';
import { TvFocusFrame } from '#kit/focus/frames.tsx';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { TvTitlePicture } from '#kit/images/tv_title_picture.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatTimeLeft } from '#kit/theme/formats.ts';
import type { TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { channelMonogram } from '#text/channels/monogram.ts';
import { useSearch } from '../../search_services.ts';
import type { TvSearchGuideLine } from '../../services/guide_lines.ts';
import type { RecentSearchItem } from '../../services/recent_search_item.ts';
import type { SmartSearchItem } from '../../services/search_hits.ts';
import type { SearchState } from '../../stores/search_session.ts';
import { useHitFact, useShownHit } from '../search_hooks.ts';
import styles from './tv_search_cards.module.css';

/** More letters than this need three lines, and smaller ones. */
const LONG_TITLE = 34;

const KIND_LABELS = {
  movie: 'search.movieOne',
  series: 'search.seriesOne',
  channel: 'tvV2.search.channelOne',
} as const;

/** A channel's logo in the middle of a dark tile that fills its parent. */
export const TvChannelArt = ({
  logo,
  width,
  height,
}: {
  logo: string | null;
  width: number;
  height: number;
}) => (
  <span className={styles.channelArt}>
    {logo ? (
      <TvNetworkImage
        address={logo}
        width={width}
        height={height}
        fit="contain"
        placeholderColour="transparent"
      />
    ) : (
      <AppIcon glyph="liveTv" size={tvScaled(44)} colour="var(--muted-text-colour)" />
    )}
  </span>
);

export function TvSearchTopResultCard({
  item,
  resume,
  ...focusable
}: TvTileProps & { item: SmartSearchItem; resume: WatchProgressItem | null; onLongPress: () => void }) {
  const { t } = useTranslation();
  const shown = useShownHit(item);
  const { name } = shown;
  const fact = useHitFact(item, name);
  const isChannel = item.kind === 'channel';
  const action = resume ? 'tvV2.search.resume' : isChannel ? 'common.watch' : 'moodRoulette.openTitle';
  return (
    <TvFocusable {...focusable}>
      {(focused) => (
        <TvFocusFrame>
          <div className={styles.top}>
            <div className={styles.art}>
              {isChannel ? (
                <TvChannelArt logo={shown.posterUrl} width={94} height={155} />
              ) : (
                <TvTitlePicture title={shown} frame="upright" width={122} height={183} isNamed />
              )}
            </div>
            <div className={styles.topTexts}>
              <small className={styles.kicker}>{t(KIND_LABELS[item.kind])}</small>
              <h3 dir="auto" data-long={name.length > LONG_TITLE || undefined}>
                {name}
              </h3>
              {(resume || fact) && <p dir="auto">{resume ? progressLabel(t, resume) : fact}</p>}
              <span className={styles.pill} data-focused={focused || undefined}>
                {(resume || isChannel) && <AppIcon glyph="play" size={tvScaled(22)} />}
                {t(action)}
              </span>
            </div>
          </div>
        </TvFocusFrame>
      )}
    </TvFocusable>
  );
}

function progressLabel(t: TFunction, resume: WatchProgressItem) {
  const { seasonNumber, episodeNumber } = resume;
  if (seasonNumber !== undefined && episodeNumber !== undefined)
    return t('tvV2.search.resumeAt', { s: seasonNumber, e: episodeNumber });
  const minutes = spanMinutes(resume);
  return minutes < 1 ? null : formatTimeLeft(t, minutes);
}

export function TvSearchGuideRow({ line, ...focusable }: TvTileProps & { line: TvSearchGuideLine }) {
  const { t } = useTranslation();
  const { liveTv } = useSearch();
  const { title, channelName: channel, streamId, startsAt, isLive, minute } = line;
  const logo = streamId === null ? null : liveChannelLogo(liveTv, streamId);
  return (
    <TvFocusable variant="row" {...focusable}>
      {(focused) => (
        <div className={styles.guideRow} data-focused={focused || undefined}>
          {isLive ? (
            <TvTag
              dot
              text={minute === null ? t('common.live') : `${minute}'`}
              textColour="#fff"
              background="var(--live-colour)"
              fontSize={14}
            />
          ) : (
            <TvTag
              text={formatClock(startsAt)}
              textColour="var(--gold-colour)"
              background="#080c14e0"
              fontSize={14}
            />
          )}
          {channel && (
            <span className={styles.channelBox} aria-hidden>
              {logo ? (
                <TvChannelArt logo={logo} width={44} height={28} />
              ) : (
                channelMonogram({ name: channel })
              )}
            </span>
          )}
          <p>{channel ? t('tvV2.search.onChannel', { title, channel }) : title}</p>
          {isLive && streamId !== null && (
            <TvTag
              text={t('common.watch')}
              textColour="var(--soft-text-colour)"
              background="var(--panel-colour)"
              fontSize={14}
            />
          )}
        </div>
      )}
    </TvFocusable>
  );
}

export function TvSearchLiveCard({
  lines,
  ...focusable
}: TvTileProps & { lines: readonly RecentSearchItem[] }) {
  const { t } = useTranslation();
  return (
    <TvFocusable variant="card" {...focusable}>
      <div className={styles.live}>
        <h3>{t(isDaytime(Date.now()) ? 'discovery.agenda.bucket.today' : 'tvV2.search.liveTitle')}</h3>
        {lines.slice(0, 2).map((line) => (
          <p key={line.id} data-live={line.status === 'live' || undefined}>
            <span>{line.title}</span>
            <b>{liveLineTime(t, line)}</b>
          </p>
        ))}
      </div>
    </TvFocusable>
  );
}

function liveLineTime(t: TFunction, { status, minute, startsAt }: RecentSearchItem) {
  if (status !== 'live') return startsAt === null ? null : formatClock(startsAt);
  return minute === null ? t('common.live').toLowerCase() : `${minute}'`;
}

/** Stands in for the results while there are none. */
export function TvSearchStatusPanel({ state: { text, phase, awaited, hasFailed } }: { state: SearchState }) {
  const { t } = useTranslation();
  return (
    <div className={styles.status} role="status">
      {awaited || phase !== 'settled' ? (
        <span className={styles.busy}>
          {t(awaited === 'catalogue' ? 'search.indexing' : 'tvV2.search.searching')}
        </span>
      ) : hasFailed ? (
        <h3>{t('search.failed')}</h3>
      ) : (
        <>
          <h3>{t('search.noResults', { query: text.trim() })}</h3>
          <p>{t('tvV2.search.noResultsHint')}</p>
        </>
      )}
    </div>
  );
}
