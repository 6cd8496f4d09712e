/*
 * Waits for the platform before the first render, so that `DemoChannel` gets a connected platform
 * and not a promise.
 */
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { connectPlatform } from '../platform/bridge.ts';
import { DemoChannel } from './demo_channel.tsx';

const root = createRoot(document.getElementById('root')!);
const platform = await connectPlatform();
root.render(
  <StrictMode>
    <DemoChannel platform={platform} />
  </StrictMode>,
);
