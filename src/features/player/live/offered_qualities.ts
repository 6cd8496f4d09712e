import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';

/**
 * The qualities that the player's menus offer. Backups are left to the channel list. Beside better streams,
 * one whose name gives no quality is the channel in SD.
 */
export function offeredQualities({ versions }: LiveChannel): readonly ChannelVersion[] {
  const regular = versions.filter(({ isBackup }) => !isBackup);
  if (regular.length < 2) return regular;
  return regular.map((version) => (version.quality === 'SD' ? { ...version, qualityKnown: true } : version));
}
