import type { ChannelResolution, LiveChannel } from '#provider/catalogue/records.ts';

/**
 * The qualities that the player's menus offer. Backups are left to the channel list. Beside better streams, one whose
 * name gives no quality is the channel in SD.
 */
export function offeredQualities({ resolutions }: LiveChannel): readonly ChannelResolution[] {
  const regular = resolutions.filter(({ isBackup }) => !isBackup);
  if (regular.length < 2) return regular;
  return regular.map((variant) => (variant.quality === 'SD' ? { ...variant, qualityKnown: true } : variant));
}
