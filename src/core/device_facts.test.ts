import { afterEach, expect, it } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { appBuildNumber, readDeviceRecord, tierOf } from './device_facts.ts';

const phone = { width: 390, height: 844 };
let platform: Awaited<ReturnType<typeof createTestPlatform>> | undefined;
afterEach(async () => {
  await platform?.dispose();
  platform = undefined;
});

it.each([
  [1499, 8, 'low'],
  [1500, 8, 'mid'],
  [3000, 4, 'mid'],
  [7999, 8, 'mid'],
  [8192, 4, 'mid'],
  [8000, 8, 'high'],
])('calls %i MB and %i cores "%s"', (ramMb, cores, tier) => expect(tierOf(ramMb, cores)).toBe(tier));

it.each([
  ['1.2.0+2031', 2031],
  ['1.2.0', 0],
  ['1.2.0+beta', 0],
  [null, 0],
])('finds the build number in %s', (appVersionString, build) =>
  expect(appBuildNumber({ appVersionString })).toBe(build),
);

it('reads the device, which keeps its id over restarts', async () => {
  platform = await createTestPlatform();
  const record = await readDeviceRecord(platform, phone);
  expect(record).toMatchObject({ isTvDevice: false, deviceType: 'MOBILE', devicePlatform: 'Android' });
  expect(record.deviceRamMb).toBeGreaterThan(100);
  expect(record.deviceId).toMatch(/^[\da-f-]{36}$/);
  await platform.stop();

  const { data } = platform;
  platform = await createTestPlatform({ data, launch: { isTelevision: true } });
  expect(await readDeviceRecord(platform, phone)).toMatchObject({
    deviceId: record.deviceId,
    deviceType: 'TV',
    devicePlatform: 'AndroidTV',
  });
});

it.each([
  [{}, false, false],
  [{ KORVELLO_ACCOUNTS_MAILS_URL: 'http://127.0.0.1:1/mails' }, false, true],
  [{ KORVELLO_ACCOUNTS_MAILS_URL: 'http://127.0.0.1:1/mails' }, true, false],
])(
  'knows accounts of its own by %o, as a second device: %s',
  async (settings, isSecondDevice, hasOwnAccounts) => {
    platform = await createTestPlatform({ launch: { settings, isSecondDevice } });
    expect(await readDeviceRecord(platform, phone)).toMatchObject({ hasOwnAccounts });
  },
);

it.each([
  [600, 'MOBILE'],
  [601, 'TABLET'],
])('calls a window whose shorter side is %i "%s"', async (height, deviceType) => {
  platform = await createTestPlatform();
  expect(await readDeviceRecord(platform, { width: 1000, height })).toMatchObject({ deviceType });
});

it('gets by with a native side that does not answer', async () => {
  const refuse = async () => {
    throw new Failure('unavailable');
  };
  platform = await createTestPlatform();
  const record = await readDeviceRecord(
    { channel: () => ({ invoke: refuse, handle() {} }), device: { ...platform.device, facts: refuse } },
    phone,
  );
  expect(record).toMatchObject({ isTvDevice: false, performanceTier: 'mid', appVersionString: null });
  expect(record.deviceId).toMatch(/^fallback-\d+$/);
});
