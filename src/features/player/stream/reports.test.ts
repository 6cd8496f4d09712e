import { expect, it, vi } from 'vitest';
import type { Platform } from '#platform/platform.ts';
import { PlaybackReports } from './playback_reports.ts';
import { diagnoseStream, diagnosisLabel, diagnosisOf } from './stream_diagnosis.ts';

it.each([
  [null, 'unreachable', 'live_cut_unreachable'],
  [503, 'providerBusy', 'live_cut_providerBusy_503'],
  [512, 'forbidden', 'live_cut_forbidden_512'],
  [458, 'inUse', 'live_cut_forbidden_458'],
  [405, 'forbidden', 'live_cut_forbidden_405'],
  [551, 'notFound', 'live_cut_notFound_551'],
  [500, 'serverError', 'live_cut_serverError_500'],
  [206, 'deadStream', 'live_cut_deadStream_206'],
] as const)('a stream that answers %s is %s', (status, cause, label) => {
  expect(diagnosisOf(status)).toEqual({ cause, status });
  expect(diagnosisLabel({ cause, status })).toBe(label);
});

it('a channel in whose place a web page comes is a dead one only for the statistics', async () => {
  const response = { status: 200, headers: [['Content-Type', 'text/html; charset=utf-8']] };
  const http = { request: async () => response } as unknown as Platform['http'];
  const found = await diagnoseStream(http, 'http://tv.example/live/1', { isLive: true });
  expect([found.cause, diagnosisLabel(found)]).toEqual(['webPage', 'live_cut_deadStream_200']);
});

it('tells of a broken stream at most every five minutes, and of each outcome', () => {
  const post = vi.fn(async () => ({}) as never);
  const reportClientHealth = vi.fn(async () => {});
  const reports = new PlaybackReports({
    http: { post },
    health: { reportClientHealth },
    activePlaylistId: () => 'home',
  });
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const playlistId = 'home';
  reports.reportFailed({ playlistId, isLive: true, streamId: 1, type: 'live_cut_forbidden_403' });
  reports.reportFailed({ playlistId, isLive: false, streamId: 2, type: 'playback_error' });
  expect(post).toHaveBeenCalledOnce();
  expect(reportClientHealth.mock.calls.map(([, health]: unknown[]) => health)).toEqual([
    { ok: false, stage: 'playback', errorCode: 'live_live_cut_forbidden_403' },
    { ok: false, stage: 'playback', errorCode: 'vod_playback_error' },
  ]);
  clock.mockReturnValue(301_000);
  reports.reportFailed({ playlistId, isLive: true, streamId: 2, type: 'x' });
  expect(post).toHaveBeenCalledTimes(2);
});

it('reports a film of another playlist for that one', () => {
  const post = vi.fn();
  const reportClientHealth = vi.fn(async () => {});
  const reports = new PlaybackReports({
    http: { post },
    health: { reportClientHealth },
    activePlaylistId: () => 'home',
  });
  reports.reportStarted('holiday');
  reports.reportFailed({ playlistId: 'holiday', isLive: false, streamId: 2, type: 'playback_error' });
  expect(reportClientHealth.mock.calls.map(([playlistId]: unknown[]) => playlistId)).toEqual([
    'holiday',
    'holiday',
  ]);
  expect(post).not.toHaveBeenCalled();
});
