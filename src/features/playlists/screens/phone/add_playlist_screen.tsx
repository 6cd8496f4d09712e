import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NoticePage } from '../../../../ui/kit/pages/notice_page.tsx';
import { usePlaylists } from '../../playlist_services.ts';

/** For an account without a playlist. `onDone` also when the viewer puts it off. */
export function AddPlaylistScreen({ onDone }: { onDone: (isAdded: boolean) => void }) {
  const { t } = useTranslation();
  const { playlistService } = usePlaylists();
  const [state, setState] = useState<'idle' | 'busy' | 'failed'>('idle');
  const add = async () => {
    setState('busy');
    if (await playlistService.addDemoPlaylist()) onDone(true);
    else setState('failed');
  };
  return (
    <NoticePage
      glyph="liveTv"
      title={t('addPlaylist.title')}
      text={t(state === 'failed' ? 'addPlaylist.failed' : 'addPlaylist.body')}
      actions={[
        { label: t('addPlaylist.demo'), onPress: state === 'busy' ? undefined : () => void add() },
        { label: t('addPlaylist.later'), onPress: () => onDone(false) },
      ]}
    />
  );
}
