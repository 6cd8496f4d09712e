export { DeviceEpg } from './device_guide/device_epg.ts';
export { timeRangeLabel } from './guide/time_axis.ts';
export { type LiveServices, useLive } from './live_services.ts';
export { openChannelLink } from './open_channel_link.ts';
export { liveChannelLogo, openLiveChannel } from './open_live_channel.ts';
export { LiveTvScreen, TvLiveScreen } from './pages.ts';
export { JoinedFacts } from './screens/joined_facts.tsx';
export { useTvChannelActions } from './screens/tv/use_tv_channel_actions.ts';
export { LiveView } from './stores/live_view.ts';
