import type { Preferences } from '#platform/platform.ts';
import { foldToAscii } from '#text/title_keys.ts';

export interface UserAgentPreset {
  readonly id: string;
  readonly label: string;
  readonly userAgent: string;
}

const BROWSER = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/131.0.0.0 Safari/537.36';
const USUAL: UserAgentPreset = { id: 'tivimate', label: 'TiviMate', userAgent: 'TiviMate/4.5.0' };
/** In display order. */
export const USER_AGENT_PRESETS: readonly UserAgentPreset[] = [
  { id: 'smarters', label: 'IPTV Smarters', userAgent: 'RIRIVaduvedo/1.0' },
  USUAL,
  { id: 'stb', label: 'MAG STB', userAgent: 'Mozilla/5.0 (QtEmbedded; U; Linux; C)' },
  { id: 'vlc', label: 'VLC', userAgent: 'VLC/3.0.20 LibVLC/3.0.20' },
  {
    id: 'chrome',
    label: 'Chrome Desktop',
    userAgent: `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${BROWSER}`,
  },
  {
    id: 'safari',
    label: 'Safari',
    userAgent:
      'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Safari/605.1.15',
  },
  { id: 'kodi', label: 'Kodi', userAgent: 'Kodi/21.0 (Windows NT 10.0; Win64; x64) App_Bitness/64' },
  /** The value is typed by the viewer. */
  { id: 'custom', label: 'Custom', userAgent: '' },
];

const PRESET_KEY = 'player_user_agent';
const CUSTOM_KEY = 'player_user_agent_custom';

/** The User-Agent that is sent to providers, some of which accept only certain players. */
export class PlayerUserAgentSettings {
  constructor(private readonly preferences: Preferences) {}

  /** Used for every stream request, including probes and downloads. */
  effectiveUserAgent(): string {
    const id = this.loadUserAgentPresetId();
    const userAgent =
      id === 'custom'
        ? foldToAscii(this.loadCustomUserAgent())
        : USER_AGENT_PRESETS.find((preset) => preset.id === id)?.userAgent;
    return userAgent || USUAL.userAgent;
  }

  loadUserAgentPresetId() {
    return this.preferences.getText(PRESET_KEY) ?? USUAL.id;
  }

  loadCustomUserAgent() {
    return this.preferences.getText(CUSTOM_KEY) ?? '';
  }

  saveUserAgentPreset(id: string) {
    return this.preferences.set(PRESET_KEY, id);
  }

  /** Headers allow only ASCII, so other characters are dropped before the value is stored. */
  saveCustomUserAgent(typed: string) {
    return this.preferences.set(CUSTOM_KEY, foldToAscii(typed) ?? '');
  }
}
