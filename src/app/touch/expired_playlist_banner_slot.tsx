import { AnimatePresence, motion } from 'motion/react';
import { PlaylistExpiredBanner } from '#features/playlists';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';

/** Above the header, while the provider refuses the account. */
export function ExpiredPlaylistBannerSlot() {
  const { providerHealth } = useServices();
  const isBlocked = useNotifier(providerHealth, (health) => health.blocked);
  return (
    <AnimatePresence initial={false}>
      {isBlocked && (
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
