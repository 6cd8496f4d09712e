import { reportBug } from '#core/services/failure.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { readChannelsEarly } from './start/early_channels.ts';

// This file stays small: it connects to the host and reads the channels while the
// application's code is still loading.
try {
  const connecting = connectPlatform().then((platform) => [platform, readChannelsEarly(platform)] as const);
  const [given, { openApplication }] = await Promise.all([connecting, import('./open_application.tsx')]);
  await openApplication(...given);
} catch (error) {
  reportBug(error);
  document.querySelector('#start p')!.textContent = 'Korvello could not start. Close it and open it again.';
}
