import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { dialogRoute } from '../overlays/dialog_frame.tsx';
import { sheetRoute } from '../overlays/sheet_frame.tsx';
import { lazyPage } from './lazy_page.tsx';
import { AppNavigator, type RouteFrameProps } from './navigator.ts';
import { useBackInterceptor, useRoute } from './route_context.ts';
import { fadeInRoute } from './routes.tsx';

function Counter({ name }: { name: string }) {
  const [count, setCount] = useState(0);
  return (
    <button type="button" onClick={() => setCount(count + 1)}>
      {name} {count}
    </button>
  );
}

function Question() {
  const { close } = useRoute();
  return (
    <button type="button" onClick={() => close('yes')}>
      answer
    </button>
  );
}

const MainFrame = ({ children }: RouteFrameProps) => <main>{children}</main>;

function Guarded({ guard }: { guard: () => boolean }) {
  useBackInterceptor(guard);
  return 'guarded';
}

it('hands back results, keeps the pages below and gives them their focus again', async () => {
  const { services } = await renderApp(<Counter name="home" />);
  const { navigator } = services;
  const home = screen.getByRole('button', { name: 'home 0' });
  fireEvent.click(home);
  home.focus();

  const answer = navigator.push<string>(<Question />, fadeInRoute);
  const button = await screen.findByRole('button', { name: 'answer' });
  button.focus();
  fireEvent.click(button);
  expect(await answer).toBe('yes');
  await waitFor(() => expect(screen.queryByText('answer')).toBeNull());
  expect(document.activeElement).toBe(home);
  expect(home.textContent).toBe('home 1');
});

it('closes every page but the first, and tells observers', async () => {
  const navigator = new AppNavigator();
  const seen: string[] = [];
  navigator.observe({
    didPush: () => seen.push('push'),
    didPop: () => seen.push('pop'),
  });
  navigator.pop('nothing lies below');
  expect(navigator.canPop).toBe(false);
  const page = navigator.push('page', fadeInRoute);
  navigator.pop(4);
  expect(await page).toBe(4);
  expect(seen).toEqual(['push', 'pop']);
});

it('closes the dialogs of a page with it, and leaves the pages above', () => {
  const navigator = new AppNavigator();
  const player = navigator.push('player', fadeInRoute);
  const playerRoute = navigator.current;
  const sheet = navigator.push('its sheet', sheetRoute);
  void navigator.push('a dialog of the sheet', dialogRoute);
  void navigator.push('another page', fadeInRoute);
  void navigator.push('the dialog of that page', dialogRoute);
  expect(navigator.currentPage.page).toBe('another page');
  navigator.close(playerRoute, 'seen');
  expect(navigator.routes.map(({ page }) => page)).toEqual([null, 'another page', 'the dialog of that page']);
  return expect(Promise.all([player, sheet])).resolves.toEqual(['seen', undefined]);
});

it('closes the page on top with Escape, unless the page deals with it', async () => {
  const { services } = await renderApp('home');
  let isOpen = true;
  void services.navigator.push(<Guarded guard={() => isOpen} />, fadeInRoute);
  await screen.findByText('guarded');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(services.navigator.canPop).toBe(true);
  isOpen = false;
  fireEvent.keyDown(document.body, { key: 'Escape', repeat: true });
  expect(services.navigator.canPop).toBe(true);
  fireEvent.keyDown(document.body, { key: 'Escape' });
  await waitFor(() => expect(screen.queryByText('guarded')).toBeNull());
});

it('keeps the page below in sight until a lazy page has its code, and lets Back cancel the wait', async () => {
  const { services } = await renderApp(<Counter name="home" />);
  let deliver = () => {};
  const code = new Promise<typeof Question>((resolve) => {
    deliver = () => resolve(Question);
  });
  const LazyQuestion = lazyPage<object>(() => code);
  const framed = { ...fadeInRoute, Frame: MainFrame };

  act(() => void services.navigator.push(<LazyQuestion />, framed));
  expect(screen.queryByRole('main')).toBeNull();
  act(() => void services.navigator.back());
  expect(screen.getByRole('button', { name: 'home 0' })).toBeDefined();

  const answer = services.navigator.push<string>(<LazyQuestion />, framed);
  deliver();
  fireEvent.click(await screen.findByRole('button', { name: 'answer' }));
  expect(await answer).toBe('yes');
});
