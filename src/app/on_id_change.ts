import type { ChangeNotifier } from '#core/change_notifier.ts';

/** Calls `act` whenever `idOf` returns a different id than before. */
export function onIdChange<Notifier extends ChangeNotifier>(
  notifier: Notifier,
  idOf: (notifier: Notifier) => string | null | undefined,
  act: (id: string) => void,
) {
  let before = idOf(notifier);
  notifier.subscribe(() => {
    const id = idOf(notifier);
    if (id === before) return;
    before = id;
    if (id) act(id);
  });
}
