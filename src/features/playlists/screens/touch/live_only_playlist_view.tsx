/*
 * Fills the place of films or series when the active playlist offers only channels, and leads the
 * user onwards. It reads the playlists and the active one from the store and looks for another
 * playlist that suits the wanted kind of content. If there is one, switching to it is the primary
 * action and live TV the second; otherwise live TV comes first and adding a playlist second. The
 * switcher's state is watched too, so the button shows a switch to that playlist as busy wherever
 * it was started.
 */
import { motion } from 'motion/react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { findAlternativePlaylist, type LiveOnlyContentKind } from '../../services/alternative_playlist.ts';
import { categoryFlag, sampleCategoryFlags } from '../../services/category_flags.ts';
import styles from './live_only_playlist_view.module.css';

/**
 * Upper limit of the number in the "more categories" entry.
 */
const MOST_TOLD = 999;

/**
 * In place of films and series, while the active playlist has channels alone. Without a `glyph`, it stands below other
 * things and has neither a badge nor flags.
 */
export function LiveOnlyPlaylistView({
  title,
  subtitle,
  glyph,
  kind,
  channelCount,
  categories,
  onAddPlaylist,
}: {
  title: string;
  /** Its "{channels}" and "{cats}" are filled in here. */
  subtitle: string;
  glyph?: Glyph;
  /**
   * Decides which other playlists qualify as an alternative.
   */
  kind: LiveOnlyContentKind;
  channelCount: number;
  /** The channel categories, without the hidden ones. */
  categories: readonly { id: string; name: string }[];
  onAddPlaylist: () => void;
}) {
  const { t } = useTranslation();
  const { playlists: store, playlistSwitcher, destinations } = usePlaylists();
  const playlists = useNotifier(store, (p) => p.playlists);
  const active = useNotifier(store, (p) => p.activePlaylist);
  const other = findAlternativePlaylist(playlists, active?.id, kind);
  // Only read where `other` exists, so its value does not matter when there is no alternative and
  // both sides may be undefined.
  const isSwitching = useNotifier(playlistSwitcher, (s) => s.nextId === other?.id);
  // Without a glyph the sample stays empty, which also hides the list of flags and the count
  // inside it.
  const sample = glyph ? sampleCategoryFlags(categories) : [];
  // Counts the categories that got no flag. With 12 categories and 5 flags it is 7; with 1200 and
  // 5 it is 1195, cut to 999. At 0 the entry is left out.
  const more = Math.min(categories.length - sample.length, MOST_TOLD);

  // Kept as one set of props because the same button appears either as the primary or as the
  // second action.
  const seeLiveTv = {
    label: t('common.seeLiveTv'),
    onPress() {
      lightHaptic();
      destinations.open('liveTv');
    },
  };
  // Does not wait for the switch: progress comes back through `playlistSwitcher`, which sets
  // `isSwitching`.
  const switchToOther = (id: string) => {
    lightHaptic();
    void playlistSwitcher.switchPlaylist(id);
  };
  const add = () => {
    selectionHaptic();
    onAddPlaylist();
  };
  // With a string pattern, `replace` changes the first match only, so each placeholder in the
  // subtitle is filled once. The category number there is the full count, not limited like `more`.
  return (
    <div className={glyph ? styles.page : styles.below}>
      <section>
        {glyph && (
          <div className={styles.badge}>
            <AppIcon glyph={glyph} size={40} />
          </div>
        )}
        {sample.length > 0 && (
          <ul className={styles.flags}>
            {sample.map(({ id, name }, index) => (
              <motion.li
                key={id}
                data-tip={name}
                initial={{ opacity: 0, y: 10 }}
                animate={{ opacity: 1, y: 0 }}
                transition={{ duration: 0.32, delay: index * 0.08 }}
              >
                {categoryFlag(name)}
              </motion.li>
            ))}
            {more > 0 && <li className={styles.more}>{t('common.plusNCategories', { n: more })}</li>}
          </ul>
        )}
        <h2>{title}</h2>
        <p>{subtitle.replace('{channels}', `${channelCount}`).replace('{cats}', `${categories.length}`)}</p>
        <div className={styles.actions}>
          {other ? (
            <ActionButton
              variant="primary"
              busy={isSwitching}
              label={
                isSwitching
                  ? t('common.switchingToPlaylist')
                  : t('common.switchToPlaylist', { name: other.name })
              }
              onPress={() => switchToOther(other.id)}
            />
          ) : (
            <ActionButton variant="primary" {...seeLiveTv} />
          )}
          {other ? (
            <ActionButton {...seeLiveTv} />
          ) : (
            <ActionButton label={t('common.addAnotherPlaylist')} onPress={add} />
          )}
        </div>
      </section>
    </div>
  );
}
