import type { TitleLink } from '#features/catalogue';
import type { XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Opens the actor's page above the player, which pauses. A television leaves the player first. */
export function openActorFromXray(page: PlayerScreenState, { id, name, profileUrl }: XrayCastEntry) {
  const { device, titleLinks } = page.services;
  if (device.isTvDevice) page.exitPlayer();
  void titleLinks.open('person', { tmdbId: id, name, photoUrl: profileUrl ?? undefined });
}

/** Leaves the player, which saves the position, and opens the title's page in its place. */
export function openTitleFromXray(page: PlayerScreenState, title: TitleLink) {
  page.engine.pause();
  page.exitPlayer();
  void page.services.titleLinks.open('title', title);
}
