import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { EpisodeItem } from '#sources/catalogue/series_detail.ts';
import { SidePanel } from './side_panel.tsx';
import styles from './tv_episodes_panel.module.css';
import type { VodRemote } from './vod_remote.ts';

/** The episodes by season, opened on the playing one. */
export function TvEpisodesPanel({ remote }: { remote: VodRemote }) {
  const { t } = useTranslation();
  const { page } = remote;
  const episodes = useNotifier(page, ({ view }) => view.episodeCursor)?.episodes ?? [];
  const current = useNotifier(page, ({ view }) => view.episodeCursor?.episodes[view.episodeCursor.index]);
  const sorted = episodes.toSorted(
    (one, other) => one.season - other.season || one.episodeNum - other.episodeNum,
  );
  const select = (episode: EpisodeItem) => {
    remote.showControls();
    if (episode.id !== current?.id) void page.parts.episodes.playEpisode(episode);
  };
  return (
    <SidePanel
      variant="wide"
      caption={t('playerControls.episodes')}
      title={t('playerControls.episodeCount', { count: episodes.length })}
      focusesClose={!current}
      onClose={() => remote.showControls()}
    >
      {[...new Set(sorted.map(({ season }) => season))].map((season) => (
        <section key={season} className={styles.season}>
          <h3>{t('playerControls.seasonLabel', { season })}</h3>
          {sorted
            .filter((episode) => episode.season === season)
            .map((episode) => (
              <TvEpisodeCard
                key={episode.id}
                episode={episode}
                isCurrent={episode.id === current?.id}
                onSelect={() => select(episode)}
              />
            ))}
        </section>
      ))}
    </SidePanel>
  );
}

function TvEpisodeCard(props: { episode: EpisodeItem; isCurrent: boolean; onSelect: () => void }) {
  const { t } = useTranslation();
  const { episode, isCurrent, onSelect } = props;
  const node = useFocusNode();
  const scale = useTvScaleFactor();
  useEffect(() => {
    if (isCurrent && node.element) ensureVisible(node.element, { alignment: 0.45, durationMs: 220 });
  }, [node, isCurrent]);
  const code = `S${`${episode.season}`.padStart(2, '0')}E${`${episode.episodeNum}`.padStart(2, '0')}`;
  return (
    <TvFocusCard shape="bare" cornerRadius={14} focusNode={node} autofocus={isCurrent} onSelect={onSelect}>
      {(focused) => (
        <div
          className={styles.card}
          data-focused={focused || undefined}
          data-current={isCurrent || undefined}
        >
          <NetworkImage
            address={episode.movieImage}
            width={128 * scale}
            height={72 * scale}
            className={styles.still}
            fallback={<span aria-hidden>{code}</span>}
          />
          <div>
            <small>
              {code}
              {isCurrent && ` · ${t('playerControls.currentlyPlaying')}`}
            </small>
            <bdi>{episode.title || t('contentMessages.episodeNumber', { num: episode.episodeNum })}</bdi>
          </div>
        </div>
      )}
    </TvFocusCard>
  );
}
