/*
 * Exercises the readers with loose, malformed and stored input: one table for defaults and
 * conversions, one for refusals, and a round trip of playlist details through JSON.
 */
import { expect, it } from 'vitest';
import { monitoringDetailsFromJson, monitoringDetailsToJson } from './detailed_playlist.ts';
import { readAvailabilityStats, readPlaylistHealth, readUptimeHistory } from './health.ts';
import { readNetworkMetrics, readServerInfo } from './server.ts';

it.each([
  [
    readPlaylistHealth,
    { uptime: 140, responseTime: 12.5, pagination: {} },
    { uptime: 100, responseTime: 0, pagination: { limit: 10 } },
  ],
  [
    readAvailabilityStats,
    { downtimesList: [{ impact: ' Partial ' }, { date: 4 }] },
    { mtbf: '∞', downtimesList: [{ impact: 'partial' }] },
  ],
  [
    readNetworkMetrics,
    { ping: '38 ms', bandwidthMbps: 12 },
    { pingMs: 38, bandwidthMbps: 12, jitterMs: null },
  ],
  [
    readServerInfo,
    { location: 'Not Specified', timezone: 'Europe/Paris', port: '8080' },
    { location: 'France 🇫🇷', port: 8080 },
  ],
  [
    readServerInfo,
    { timezone: 'America/Argentina/Cordoba', streamType: 'M3U8' },
    { location: 'America/Cordoba', playlistType: 'm3u' },
  ],
])('fills in defaults and reads loose values (%#)', (read, json, expected) => {
  // `toMatchObject` ignores extra fields but compares array lengths, so the single expected
  // downtime also proves that the row with `date: 4` was dropped.
  expect(read(json)).toMatchObject(expected);
});

// The first two rows hold a fraction and an unparseable date. The last one fails because the
// required `startDate` is absent.
it.each([
  [readAvailabilityStats, { totalIncidents: 1.5 }],
  [readNetworkMetrics, { measuredAt: 'yesterday' }],
  [readUptimeHistory, { endDate: '2026-01-01' }],
])('refuses a value of the wrong type (%#)', (read, json) => {
  expect(() => read(json)).toThrow(expect.objectContaining({ code: 'format' }));
});

it('reads stored details back unchanged, and never keeps the login', () => {
  const details = monitoringDetailsFromJson({
    id: 'a',
    type: 'MAC_PORTAL',
    url: 'http://tv.example/get.php?password=secret',
    macAddress: 'secret',
    xtreamPassword: 'secret',
    health: { uptime: 99.5, trends: {} },
    serverInfo: { timezone: 'Europe/Rome', streamType: 'hls' },
    networkMetrics: { jitterValue: 3 },
    activeDevices: [{ device_type: 'TV', platform: 'Android' }],
  });
  const stored = JSON.stringify(monitoringDetailsToJson(details));
  // The word sits in the URL, the MAC address and the password, so one search covers all three.
  expect(stored).not.toContain('secret');
  // Holds only while readers accept their own output: `jitterValue: 3` is stored as `jitterMs: 3`,
  // the name that is tried first on the second read.
  expect(monitoringDetailsFromJson(JSON.parse(stored))).toEqual(details);
});
