import { AccountScreen } from '../../features/accounts/index.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';

function AccountPage() {
  const { appStart } = useServices();
  return <AccountScreen onSwitchProfile={() => appStart.showProfilePicker()} />;
}

export default { settings: { account: { Page: AccountPage } } } satisfies Places;
