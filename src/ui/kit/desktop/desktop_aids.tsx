import { useKit } from '../kit_services.ts';
import { useNotifier } from '../use_notifier.ts';
import { ButtonNames } from './button_names.tsx';
import { RowArrows } from './row_arrows.tsx';
import { useRowDragging } from './row_dragging.ts';
import { useScrollKeys } from './scroll_keys.ts';

/** What a mouse and a keyboard need on pages that are made for fingers. It works on every page by itself. */
export const DesktopAids = () => !useKit().device.isTvDevice && <Aids />;

function Aids() {
  const route = useNotifier(useKit().navigator, (navigator) => navigator.current);
  useRowDragging();
  useScrollKeys();
  return (
    <>
      {/* The mouse may rest on an arrow while another page opens. The key removes that arrow. */}
      <RowArrows key={route.id} />
      <ButtonNames />
    </>
  );
}
