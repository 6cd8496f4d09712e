/*
 * Picks the television or the phone picker by the kind of device and hands `onComplete` on
 * unchanged. `playlists` goes to the phone picker alone, as the television flow offers no default
 * playlist.
 */
import { useKit } from '#kit/kit_services.ts';
import { PhoneProfilePicker } from './touch/phone_profile_picker.tsx';
import type { PlaylistChoice } from './touch/profile_editor.tsx';
import { TvProfilePicker } from './tv/tv_profile_picker.tsx';

/** Asks who is watching. `playlists` are offered as a profile's default. */
export function ProfileSelection({
  playlists,
  onComplete,
}: {
  playlists: readonly PlaylistChoice[];
  onComplete: (isSwitched: boolean) => void;
}) {
  return useKit().device.isTvDevice ? (
    <TvProfilePicker onComplete={onComplete} />
  ) : (
    <PhoneProfilePicker playlists={playlists} onComplete={onComplete} />
  );
}
