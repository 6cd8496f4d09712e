export { openPlayer } from './page/open_player.tsx';
export { PictureInPicture } from './page/picture_in_picture.ts';
export type { PlayerLaunch } from './page/player_launch.ts';
export { PlayerScreen } from './page/player_screen.tsx';
export { type PlayerServices, usePlayerServices } from './player_services.ts';
export type { PictureRectangle } from './surface/picture.ts';
export { VideoSurface } from './surface/video_surface.tsx';
