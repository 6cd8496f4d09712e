import { servicesHook } from '#kit/services_context.ts';
import type { Launcher } from './launcher.ts';
import type { PendingAutoplay } from './pending_autoplay.ts';
import type { VersionChoices } from './versions/version_choices.ts';
import type { VersionLabels } from './versions/version_labels.ts';

export interface LauncherServices {
  readonly launcher: Launcher;
  readonly pendingAutoplay: PendingAutoplay;
  readonly versionChoices: VersionChoices;
  readonly versionLabels: VersionLabels;
}
export const useLauncher = servicesHook<LauncherServices>();
