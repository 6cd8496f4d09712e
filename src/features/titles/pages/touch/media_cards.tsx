/*
 * Two cards for a title: one names the playlists that have it, the other switches between its
 * stream sources. Neither keeps a choice of its own: a press goes to `selectMediaSource` of the
 * page, and the pressed button follows from `selectedSource` in the page's state.
 */
import { useTranslation } from 'react-i18next';
import { isSameItem } from '#core/titles.ts';
import type { PlaylistAvailability } from '#features/metadata';
import { qualityIcon } from '#kit/controls/quality_choice_row.tsx';
import { qualityBadgeColour } from '#kit/controls/quality_tag.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { TmdbTitle } from '../../data/use_tmdb_title.ts';
import styles from './media_cards.module.css';

/** The playlists that have the title. */
export function AvailabilityCard({ playlists }: { playlists: readonly PlaylistAvailability[] }) {
  const { t } = useTranslation();
  // A playlist is listed once for each of its versions.
  const names = new Map(playlists.map(({ playlistId, playlistName }) => [playlistId, playlistName]));
  // The map is keyed by id and not by name, so two playlists with the same name keep a line each,
  // while three versions in one playlist give a single line.
  return (
    <section className={styles.card}>
      <header>
        <i className={styles.available}>
          <AppIcon glyph="check" size={16} />
        </i>
        <h2>{t('mediaDetail.available')}</h2>
      </header>
      <ul className={styles.playlists}>
        {[...names].map(([id, name]) => (
          <li key={id}>
            <AppIcon glyph="qualityOther" size={20} />
            <bdi>{name}</bdi>
          </li>
        ))}
      </ul>
    </section>
  );
}

/** The versions of the title, of which the viewer chooses the one that plays. */
export function FormatsCard({ page: { state, selectMediaSource } }: { page: TmdbTitle }) {
  const { t } = useTranslation();
  const { isLoadingSources, selectedSource } = state;
  // Sources without a quality are left out, as the quality is the label of the button. The count
  // in the header follows this filtered list.
  const sources = state.streamSources.filter(({ quality }) => quality);
  // Goes away only once loading has ended with nothing to offer. While loading, the card stays and
  // holds two placeholder boxes.
  if (!isLoadingSources && sources.length === 0) return null;
  return (
    <section className={styles.card} aria-label={t('mediaDetail.formats')}>
      <header>
        <i className={styles.formats}>
          <AppIcon glyph="qualityHd" size={18} />
        </i>
        <h2>{t('mediaDetail.formats')}</h2>
        {!isLoadingSources && <small>{sources.length}</small>}
      </header>
      <div className={styles.sources}>
        {isLoadingSources
          ? [1, 2].map((key) => <ShimmerBox key={key} width={72} height={40} radius={12} />)
          : sources.map((source) => {
              const { playlistId, id, quality, name } = source;
              const isSelected = selectedSource !== null && isSameItem(source, selectedSource);
              // Numbers the sources that share a quality: two in 4K and one in HD read 4K · 1, 4K
              // · 2 and HD. `indexOf` compares by reference, which works because `filter` keeps
              // the same objects.
              const twins = sources.filter((other) => other.quality === quality);
              return (
                <button
                  key={`${playlistId} ${id}`}
                  type="button"
                  title={name}
                  aria-pressed={isSelected}
                  style={{ color: qualityBadgeColour(quality) }}
                  onClick={() => void selectMediaSource(source)}
                >
                  <AppIcon glyph={isSelected ? 'checkCircle' : qualityIcon(quality)} size={18} />
                  <bdi>{twins.length > 1 ? `${quality} · ${twins.indexOf(source) + 1}` : quality}</bdi>
                </button>
              );
            })}
      </div>
    </section>
  );
}
