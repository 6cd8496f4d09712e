import { expect, it } from 'vitest';
import { connectBrowserBackButton } from './browser_back_button.ts';
import { AppNavigator } from './navigator.ts';
import { fadeRoute } from './routes.tsx';

it('adds a history entry at once for a page that a gesture opens, and uses an old one for any other', async () => {
  const navigator = new AppNavigator();
  const disconnect = connectBrowserBackButton(navigator);
  const arrival = () => new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
  const open = () => void navigator.push(<p />, fadeRoute);
  const goBack = async () => {
    history.back();
    await arrival();
    expect(navigator.canPop).toBe(false);
  };
  open();
  await goBack();

  // The browser would skip a new entry.
  open();
  expect(history.state).toBeNull();
  await arrival();
  expect(history.state).toEqual({ page: 1 });
  await goBack();

  // The browser would ignore its back button on the way to the old entry.
  dispatchEvent(new MouseEvent('mousedown'));
  open();
  expect(history.state).toEqual({ page: 1 });
  disconnect();
});
