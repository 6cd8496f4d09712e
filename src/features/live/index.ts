export { type LiveServices, useLive } from './live_services.ts';
export { liveChannelLogo, openLiveChannel } from './open_live_channel.ts';
export { LiveView, type TvViewMode } from './providers/live_view.ts';
export { LiveTvScreen } from './screens/phone/live_tv_screen.tsx';
