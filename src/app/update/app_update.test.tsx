import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { TEST_DEVICE } from '../testing/open_device.ts';
import { renderApp } from '../testing/render_app.tsx';
import { AppUpdateChecker } from './app_update_checker.ts';
import { UpdateBanner } from './update_banner.tsx';

const links = { play: 'https://store.example/korvello', downloaderCode: 77 };
/** What the backend answers for the build numbers of one platform. */
const answerFor = (platform: string, latestBuild: unknown, minBuild?: number) => ({
  status: 200,
  json: () => ({ success: true, data: { platforms: { [platform]: { latestBuild, minBuild } }, links } }),
});

it.each([
  ['android', 120, 125, 118, { required: false, storeUrl: links.play, downloaderCode: null }],
  ['android', 120, 125, 121, { required: true }],
  ['android', 120, 120, 130, null],
  ['android', 0, 125, 121, null],
  ['android', 120, 'soon', 121, null],
  ['firetv', 2031, 2040, 0, { required: false, storeUrl: null, downloaderCode: '77' }],
  ['ios', 120, 125, 121, null],
])('%s build %s, newest %s, oldest %s', async (platformKey, build, latest, oldest, info) => {
  const platform = await createTestPlatform();
  const http = { get: async () => answerFor(platformKey, latest, oldest) as never };
  const device = { ...TEST_DEVICE, appVersionString: `1.0.0+${build}` };
  const updates = new AppUpdateChecker({ http, platform, device });
  await updates.startUpdateChecker();
  if (info) expect(updates.info).toMatchObject(info);
  else expect(updates.info).toBeNull();
  updates.dispose();
  await platform.dispose();
});

it('offers a build once, and lets nobody past one that is required', async () => {
  const { services, platform } = await renderApp(<UpdateBanner isEnabled />);
  const outside = vi.spyOn(platform.device, 'openOutside').mockResolvedValue();
  const ask = vi.spyOn(services.http, 'get');
  const HOURS_7 = 7 * 3_600_000;
  let now = Date.now();
  const comeBack = async (answer: object) => {
    now += HOURS_7;
    vi.spyOn(Date, 'now').mockReturnValue(now);
    ask.mockResolvedValue(answer as never);
    await act(() => services.appUpdates.checkForUpdate());
  };
  await comeBack(answerFor('android', 1000));
  ask.mockClear();
  await services.appUpdates.checkForUpdate();
  expect(ask).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  await vi.waitFor(() => expect(screen.queryByText('A new version is here')).toBeNull());
  await comeBack(answerFor('android', 1000));
  expect(screen.queryByText('A new version is here')).toBeNull();
  await comeBack(answerFor('android', 1001));
  screen.getByText('A new version is here');
  await comeBack({ status: 503 });
  screen.getByText('A new version is here');

  await comeBack(answerFor('android', 1002, 1001));
  screen.getByText('Time for an update');
  expect(screen.queryByText('A new version is here')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Update' }));
  expect(outside).toHaveBeenCalledWith(links.play);
});
