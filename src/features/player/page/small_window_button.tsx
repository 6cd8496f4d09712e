import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

/** Moves the picture into a small window above all others, in browsers that have one. */
export function SmallWindowButton({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const { pictureInPicture, device } = page.services;
  const isActive = useNotifier(page, ({ view }) => view.isInPictureInPicture);
  if (device.isTvDevice || !pictureInPicture.isAvailable) return null;
  return (
    <IconButton
      glyph="smallWindow"
      label={t('playerControls.smallWindow')}
      active={isActive}
      onPress={() => (isActive ? pictureInPicture.close() : void pictureInPicture.open(page))}
    />
  );
}
