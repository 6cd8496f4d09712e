import { OptionRow } from '#kit/controls/choices.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';

/** Offers to take a card off its rail. Resolves to true once the sheet has closed with that choice. */
export const showRemovalSheet = (screen: ScreenContext, title: string, label: string) =>
  showAdaptiveSheet<boolean>(screen, <RemovalSheet title={title} label={label} />, { maxWidth: 440 });

function RemovalSheet({ title, label }: { title: string; label: string }) {
  const { close } = useRoute();
  return (
    <SheetPanel title={title}>
      <OptionRow
        icon="delete"
        iconColour="var(--error-colour)"
        label={label}
        autofocus
        onPress={() => close(true)}
      />
    </SheetPanel>
  );
}
