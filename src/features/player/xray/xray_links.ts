import type { TitleLink } from '#features/catalogue';
import { enableEdgeToEdge, enterImmersiveMode, lockOrientation } from '#kit/navigation/system_ui.ts';
import type { XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Opens the actor's page above the paused player. A television leaves the player first. */
export async function openActorFromXray(page: PlayerScreenState, { id, name, profileUrl }: XrayCastEntry) {
  const { device, titleLinks } = page.services;
  const isPhone = device.deviceType === 'MOBILE';
  page.engine.pause();
  if (device.isTvDevice) page.exitPlayer();
  else page.parts.progress.report();
  if (isPhone) {
    lockOrientation('portrait');
    enableEdgeToEdge();
  }
  await titleLinks.open('person', { tmdbId: id, name, photoUrl: profileUrl ?? undefined });
  if (!isPhone || page.isDisposed) return;
  lockOrientation('landscape');
  enterImmersiveMode();
}

/** Leaves the player, which saves the position, and opens the title's page in its place. */
export function openTitleFromXray(page: PlayerScreenState, title: TitleLink) {
  page.engine.pause();
  page.exitPlayer();
  void page.services.titleLinks.open('title', title);
}
