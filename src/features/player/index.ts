export type { PictureRectangle } from './surface/picture.ts';
export { VideoSurface } from './surface/video_surface.tsx';
