import { type Context, Hono } from 'hono';
import { flagOf, textOf, trimmedTextOf } from '../unknown.ts';
import { answer, bodyOf, missing, originOf, type SignedIn } from './calls.ts';
import { COUNTRIES } from './countries.ts';

const PUSH_CHOICES = ['pushPlaylistAlerts', 'pushContentAlerts', 'pushMatchAlerts'] as const;
export type PushChoices = Partial<Record<(typeof PUSH_CHOICES)[number], boolean>> & { language?: string };
export interface PushDevice {
  deviceId: string;
  fcmToken: string;
  language?: string;
}

export function publicSettingRoutes() {
  return new Hono().get('/preferences/countries', (context) => {
    const language = context.req.header('Accept-Language')?.split(',')[0] ?? 'en';
    const names = new Intl.DisplayNames([isLanguage(language) ? language : 'en'], { type: 'region' });
    const countries = COUNTRIES.map((code) => ({
      code,
      name: names.of(code),
      flagUrl: `${originOf(context)}/flags/${code.toLowerCase()}.png`,
    }));
    // This list comes without an envelope.
    return context.json(countries);
  });
}

export function settingRoutes() {
  const describePush = (context: Context<SignedIn>) => {
    const choices = context.var.household.get<PushChoices>('push') ?? {};
    const flags = PUSH_CHOICES.map((name) => [name, choices[name] ?? true]);
    return answer(context, { notificationsEnabled: true, ...Object.fromEntries(flags) });
  };
  return new Hono<SignedIn>()
    .get('/feature-flags', (context) => answer(context, { flags: { ENABLE_PLAYER: true } }))
    .get('/preferences/tv-country', (context) =>
      context.json({ success: true, tvCountryCode: context.var.household.get('tv-country') ?? 'FR' }),
    )
    .put('/preferences/tv-country', async (context) => {
      const { countryCode } = await bodyOf(context);
      const code = COUNTRIES.find((each) => each === textOf(countryCode)?.toUpperCase());
      await context.var.household.put('tv-country', code ?? missing('countryCode'));
      return answer(context);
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
      return answer(context);
    })
    .delete('/push/unregister', async (context) => {
      const { household } = context.var;
      const deviceId = context.req.query('deviceId');
      const others = household.list<PushDevice>('push-devices').filter((each) => each.deviceId !== deviceId);
      await household.put('push-devices', others);
      return answer(context);
    });
}

function isLanguage(tag: string) {
  try {
    return Intl.getCanonicalLocales(tag).length > 0;
  } catch {
    return false; // not a language tag at all
  }
}
