import { useEffect, useEffectEvent, useState } from 'react';
import { useRoute } from '../../../ui/kit/navigation/route_context.ts';
import { useNotifier } from '../../../ui/kit/use_notifier.ts';
import { usePlayerServices } from '../player_services.ts';
import { TvLiveControls } from '../remote/tv_live_controls.tsx';
import { TvVodControls } from '../remote/tv_vod_controls.tsx';
import { VideoSurface } from '../surface/video_surface.tsx';
import { PhonePlayerControls } from '../touch/phone_player_controls.tsx';
import type { PlayerLaunch } from './player_launch.ts';
import styles from './player_screen.module.css';
import { PlayerScreenState } from './player_screen_state.ts';

/** Plays one channel, film or episode over the whole screen. */
export function PlayerScreen(launch: PlayerLaunch) {
  const services = usePlayerServices();
  const { close } = useRoute();
  const [page, setPage] = useState<PlayerScreenState | null>(null);
  const open = useEffectEvent(() => new PlayerScreenState({ launch, services, close: () => close() }));
  useEffect(() => {
    const opened = open();
    setPage(opened);
    opened.start();
    return () => opened.dispose();
  }, []);
  return <div className={styles.page}>{page && <Layers page={page} />}</div>;
}

/** From the picture up. */
function Layers({ page }: { page: PlayerScreenState }) {
  const { isTvDevice } = page.services.device;
  const player = useNotifier(page.engine, ({ state }) => state.player);
  const aspectMode = useNotifier(page, ({ view }) => view.aspectMode);
  const Controls = !isTvDevice ? PhonePlayerControls : page.launch.isLive ? TvLiveControls : TvVodControls;
  return (
    <>
      <VideoSurface player={player} fit={aspectMode === 'cover' ? 'cover' : 'contain'} />
      <Controls page={page} />
    </>
  );
}
