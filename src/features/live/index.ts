export { type LiveServices, useLive } from './live_services.ts';
export { openChannelLink } from './open_channel_link.ts';
export { liveChannelLogo, openLiveChannel } from './open_live_channel.ts';
export { LiveView, type TvViewMode } from './providers/live_view.ts';
export { LiveTvScreen } from './screens/phone/live_tv_screen.tsx';
export { TvLiveScreen } from './screens/tv/tv_live_screen.tsx';
