import { answer, publicRoutes } from '../routes.ts';

export interface DemoChannel {
  id: string;
  name: string;
  category: string;
  url: string;
}

/** A few channels to try without a playlist, or even an account. */
export const demoChannelRoutes = (demoChannels: () => DemoChannel[]) =>
  publicRoutes().get('/player/demo/channels', (context) => answer(context, { channels: demoChannels() }));
