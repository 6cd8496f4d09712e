import { AccountScreen } from '../../features/accounts/index.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  settings: { account: { Page: AccountPage } },
  others: { profiles: (_, { appStart }) => appStart.showProfilePicker() },
  links: {
    // An invitation can come before there is an account: the code then waits for it.
    invite: {
      isImmediate: true,
      async open(link, { partnerCodes, session }) {
        await partnerCodes.savePending(link.searchParams.get('code') ?? '', 'link');
        if (session.hasSession()) await partnerCodes.claimPending();
      },
    },
  },
} satisfies Places;

function AccountPage() {
  const { appStart } = useServices();
  return <AccountScreen onSwitchProfile={() => appStart.showProfilePicker()} />;
}
