import { useTranslation } from 'react-i18next';
import type { FavouriteItem, FavouriteTeam, TeamResult } from '#features/library';
import { heavyHaptic, lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { showUndoSnackBar } from '#kit/overlays/snack_bars.ts';
import { showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useMe } from '../../me_services.ts';
import { openFavouriteItem } from '../open_favourite.ts';

export type FavouriteActions = ReturnType<typeof useFavouriteActions>;

/**
 * What the tiles of the favourites screen do. They belong to the screen, because a tile
 * is gone once it is pressed.
 */
export function useFavouriteActions() {
  const { t } = useTranslation();
  const services = useMe();
  const { favourites, profiles } = services;
  const screen = useScreen();
  const { close } = useRoute();
  const keepActor = () => showInfoToast(screen, t('favorites.actorStays'));

  async function add(item: FavouriteItem, successText: string) {
    if (await favourites.addFavouriteItem(item)) showSuccessToast(screen, successText);
  }

  async function confirmThenRemove(name: string, remove: () => Promise<boolean>) {
    mediumHaptic();
    const isConfirmed = await showConfirmDialog(screen, {
      title: t('favorites.removeFromFavorites'),
      message: t('favorites.removeConfirmation', { name }),
      confirmLabel: t('favorites.remove'),
      cancelLabel: t('common.cancel'),
      colour: 'var(--error-colour)',
      icon: 'delete',
    });
    if (isConfirmed) await remove();
  }

  return {
    open(item: FavouriteItem) {
      lightHaptic();
      close();
      openFavouriteItem(services, item);
    },

    async toggleFavouriteFromScreen(item: FavouriteItem) {
      if (!item.tmdbId || !favourites.isFavourite(item.tmdbId, item.kind)) {
        mediumHaptic();
        return add(item, t('favorites.addedSuccess', { name: item.title }));
      }
      if (item.kind === 'actor') return keepActor();
      heavyHaptic();
      const profileId = profiles.active?.id;
      if (!(await favourites.removeFavouriteItem(item.tmdbId, item.kind))) return;
      showUndoSnackBar(screen, t('common.favoriteRemoved'), {
        label: t('common.undo'),
        // The snack bar stays until it is dismissed, which may be under another profile.
        onPress: () => void (profiles.active?.id === profileId && add(item, t('common.favoriteRestored'))),
      });
    },

    async removeTitle({ tmdbId, kind, title }: FavouriteItem) {
      if (kind === 'actor') keepActor();
      else
        await confirmThenRemove(
          `"${title}"`,
          async () => tmdbId !== null && favourites.removeFavouriteItem(tmdbId, kind),
        );
    },

    removeTeam: ({ id, teamName }: FavouriteTeam) =>
      confirmThenRemove(teamName, async () => id !== undefined && favourites.removeFavouriteTeam(id)),

    async addTeamFromScreen(team: TeamResult, { announce }: { announce: boolean }) {
      lightHaptic();
      if (!(await favourites.addFavouriteTeam(team))) return;
      mediumHaptic();
      if (announce) showSuccessToast(screen, t('favorites.addedSuccess', { name: team.teamName }));
      if (screen.isMounted()) void services.pushPermission.maybeShow({ force: true });
    },
  };
}
