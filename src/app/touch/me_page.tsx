import { GuestUpgradeCard, PartnerCodeDialog } from '#features/accounts';
import { MeScreen } from '#features/me';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { offeredSettings } from '../open_settings.tsx';
import { allPlaces, type OpenPlace } from '../places.ts';
import { useServices } from '../services.ts';

/** The Me screen with the rows that the other features provide. */
export function MePage() {
  const services = useServices();
  const screen = useScreen();
  const { settings, header, others } = allPlaces;
  const action = (open: OpenPlace | undefined) => open && (() => open(screen, services));
  return (
    <MeScreen
      pages={offeredSettings(settings, services)}
      guestCard={<GuestUpgradeCard />}
      onChangeProfile={() => services.appStart.showProfilePicker()}
      onChangePlaylist={action(header.playlists?.open)}
      onMonitoring={action(others.monitoring)}
      onPairTv={action(others.pairTv)}
      onPartnerCode={() => screen.navigator.push(<PartnerCodeDialog />, cardRoute)}
    />
  );
}
