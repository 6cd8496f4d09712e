import { reportBug } from '#core/services/failure.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { readChannelsEarly } from './start/early_channels.ts';

// Kept small: it opens the door and reads the channels while the application itself is still on its way.
try {
  const connecting = connectPlatform().then((platform) => [platform, readChannelsEarly(platform)] as const);
  const [given, { openApplication }] = await Promise.all([connecting, import('./open_application.tsx')]);
  await openApplication(...given);
} catch (error) {
  reportBug(error);
  document.querySelector('#start p')!.textContent = 'Korvello could not start. Close it and open it again.';
}
