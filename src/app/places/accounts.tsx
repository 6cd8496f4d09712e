import { AccountScreen, openTvPairing, TvAccountPanel } from '#features/accounts';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { Places } from '../places.ts';
import { type Services, useServices } from '../services.ts';

export default {
  settings: { account: { Page: AccountPage } },
  tvSettings: { account: { Panel: TvAccountSection } },
  others: {
    profiles: (_, { appStart }) => appStart.showProfilePicker(),
    pairTv: (screen, services) => pairTv(screen, services),
  },
  links: {
    pair: {
      async open(link, services) {
        const code = link.searchParams.get('code');
        if (code && !services.device.isTvDevice) void pairTv(services, services, code);
        return undefined;
      },
    },
    // An invitation can arrive before there is an account; its code is then stored until the sign-in.
    invite: {
      isImmediate: true,
      async open(link, { partnerCodes, session }) {
        await partnerCodes.savePending(link.searchParams.get('code') ?? '', 'link');
        if (session.hasSession()) await partnerCodes.claimPending();
      },
    },
  },
} satisfies Places;

/** An account created just to pair a television has no playlist yet, so it is asked for one. */
async function pairTv(screen: ScreenContext, services: Services, code?: string) {
  const { playlists, onboardingState, appStart } = services;
  const isPaired = await openTvPairing(screen, services, code);
  if (!isPaired || playlists.playlists.length > 0) return;
  const account = await onboardingState.fetchOnboardingStatus();
  if (account?.hasPlaylists === false) appStart.restartSetUp();
}

function AccountPage() {
  const { appStart, destinations } = useServices();
  return (
    <AccountScreen
      onSwitchProfile={() => appStart.showProfilePicker()}
      onPairTv={() => destinations.open('pairTv')}
    />
  );
}

function TvAccountSection() {
  const { appStart } = useServices();
  return <TvAccountPanel onSwitchProfile={() => appStart.showProfilePicker('languageSettings')} />;
}
