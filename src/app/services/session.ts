import { SupabaseService } from '../../core/auth/supabase_service.ts';
import { UserState } from '../../core/auth/user_state.ts';
import { AuthHttpClient } from '../../core/net/auth_http_client.ts';
import { deviceNameHeader } from '../../core/net/device_name_header.ts';
import { foldToAscii } from '../../text/title_keys.ts';
import type { Builders } from '../services.ts';

interface SessionServices {
  readonly session: SupabaseService;
  readonly http: AuthHttpClient;
  /** Features that hold something of the user add how it is forgotten. */
  readonly userState: UserState;
}
declare module '../services.ts' {
  interface Services extends SessionServices {}
}

export default {
  userState: ({ cacheManager }) => {
    const userState = new UserState();
    userState.onReset('cache', () => cacheManager.deleteCachedByPrefix(''));
    return userState;
  },
  session: ({ platform, environment, userState }) =>
    new SupabaseService({ platform, environment, userState }),
  http: ({ platform, environment, session, device, texts, userState }) => {
    const http = new AuthHttpClient({
      http: platform.http,
      backendApiBase: environment.backendApiBase,
      session,
      device,
      deviceNameHeader:
        device.deviceName && deviceNameHeader(device.deviceName, foldToAscii(device.deviceName)),
      language: () => texts.language,
    });
    userState.onReset('activeProfile', async () => {
      http.currentProfileId = null;
      const chosen = platform.preferences.keys().filter((key) => key.startsWith('active_profile_'));
      await Promise.all(chosen.map((key) => platform.preferences.remove(key)));
    });
    return http;
  },
} satisfies Builders<SessionServices>;
