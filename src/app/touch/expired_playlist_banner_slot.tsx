/*
 * Shows the banner for a refused account and animates its height, so that the content below slides
 * instead of jumping.
 */
import { AnimatePresence, motion } from 'motion/react';
import { PlaylistExpiredBanner, useIsAccountRefused } from '#features/playlists';

/** Above the header, while the provider refuses the account. */
export function ExpiredPlaylistBannerSlot() {
  const isRefused = useIsAccountRefused();
  // `AnimatePresence` keeps the banner mounted until it has shrunk to nothing. With
  // `initial={false}`, a banner that is due at the first render appears at full height.
  return (
    <AnimatePresence initial={false}>
      {isRefused && (
        <motion.div
          style={{ overflow: 'hidden', flexShrink: 0, paddingTop: 'var(--top-inset)' }}
          initial={{ height: 0 }}
          animate={{ height: 'auto' }}
          exit={{ height: 0 }}
          transition={{ duration: 0.25 }}
        >
          <PlaylistExpiredBanner />
        </motion.div>
      )}
    </AnimatePresence>
  );
}
