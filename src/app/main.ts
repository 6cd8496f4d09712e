import { connectLog } from '#core/log.ts';
import { reportBug } from '#core/services/failure.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { readChannelsEarly } from './start/early_channels.ts';

// This file stays small: it connects to the host and reads the channels while the
// application's code is still loading.
// The browser reports harmless events without an error, such as a layout that needs another pass.
addEventListener('error', ({ error }) => error && reportBug(error));
addEventListener('unhandledrejection', ({ reason }) => reportBug(reason));
try {
  const connecting = connectPlatform().then((platform) => {
    connectLog(platform.device, platform.device.launch());
    return [platform, readChannelsEarly(platform)] as const;
  });
  const [given, { openApplication }] = await Promise.all([connecting, import('./open_application.tsx')]);
  await openApplication(...given);
} catch (error) {
  reportBug(error);
  document.querySelector('#start p')!.textContent = 'Korvello could not start. Close it and open it again.';
}
