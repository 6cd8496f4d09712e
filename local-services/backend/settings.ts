import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { flagOf, textOf, trimmedTextOf } from '../unknown.ts';
import { missing, originOf, type SignedIn } from './calls.ts';
import { COUNTRIES } from './countries.ts';
import { answer, answerWhole, bodyOf, done, publicRoutes, queryOf, routes } from './routes.ts';

const PUSH_CHOICES = ['pushPlaylistAlerts', 'pushContentAlerts', 'pushMatchAlerts'] as const;
export type PushChoices = Partial<Record<(typeof PUSH_CHOICES)[number], boolean>> & { language?: string };
export interface PushDevice {
  deviceId: string;
  fcmToken: string;
  language?: string;
}

export function publicSettingRoutes() {
  return publicRoutes().get('/preferences/countries', (context) => {
    const language = context.req.header('Accept-Language')?.split(',')[0] ?? 'en';
    const names = new Intl.DisplayNames([isLanguage(language) ? language : 'en'], { type: 'region' });
    const countries = COUNTRIES.map((code) => ({
      code,
      name: names.of(code) ?? code,
      flagUrl: `${originOf(context)}/flags/${code.toLowerCase()}.png`,
    }));
    // This list comes without an envelope.
    return answerWhole(context, countries);
  });
}

export function settingRoutes() {
  const describePush = (context: Context<SignedIn>) => {
    const choices = context.var.household.get<PushChoices>('push') ?? {};
    return answer<Api.PushPreferences>(context, {
      notificationsEnabled: true,
      pushPlaylistAlerts: choices.pushPlaylistAlerts ?? true,
      pushContentAlerts: choices.pushContentAlerts ?? true,
      pushMatchAlerts: choices.pushMatchAlerts ?? true,
    });
  };
  return routes()
    .get('/feature-flags', (context) => answer(context, { flags: { ENABLE_PLAYER: true } }))
    .get('/preferences/tv-country', (context) =>
      answerWhole(context, {
        success: true,
        tvCountryCode: context.var.household.get<string>('tv-country') ?? 'FR',
      }),
    )
    .put('/preferences/tv-country', async (context) => {
      const { countryCode } = await bodyOf(context);
      const code = COUNTRIES.find((each) => each === textOf(countryCode)?.toUpperCase());
      await context.var.household.put('tv-country', code ?? missing('countryCode'));
      return done(context);
    })
    .get('/push/preferences', describePush)
    .put('/push/preferences', async (context) => {
      const body = await bodyOf(context);
      const { household } = context.var;
      const changes: PushChoices = {};
      for (const name of PUSH_CHOICES) {
        const choice = flagOf(body[name]);
        if (choice !== undefined) changes[name] = choice;
      }
      const language = trimmedTextOf(body.language);
      if (language) changes.language = language;
      await household.put('push', { ...household.get<PushChoices>('push'), ...changes });
      return describePush(context);
    })
    .post('/push/register', async (context) => {
      const { fcmToken, deviceId, platform, deviceName } = await bodyOf(context);
      const { household } = context.var;
      const device = {
        deviceId: trimmedTextOf(deviceId) ?? missing('deviceId'),
        fcmToken: trimmedTextOf(fcmToken) ?? missing('fcmToken'),
        platform: textOf(platform),
        deviceName: textOf(deviceName),
        language: context.req.header('Accept-Language'),
      };
      const others = household.list<PushDevice>('push-devices').filter((each) => each.deviceId !== deviceId);
      await household.put('push-devices', [device, ...others].slice(0, 50));
      return done(context);
    })
    .delete('/push/unregister', async (context) => {
      const { household } = context.var;
      const deviceId = queryOf(context).deviceId;
      const others = household.list<PushDevice>('push-devices').filter((each) => each.deviceId !== deviceId);
      await household.put('push-devices', others);
      return done(context);
    });
}

function isLanguage(tag: string) {
  try {
    return Intl.getCanonicalLocales(tag).length > 0;
  } catch {
    return false; // not a language tag at all
  }
}
