import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { isObject } from '#sources/catalogue/row_facts.ts';
import type { SeriesDetail } from '#sources/catalogue/series_detail.ts';
import type { DeviceM3uCatalog } from '#sources/m3u/device_m3u_catalog.ts';
import type { StalkerPortalClient } from '#sources/portal/stalker_portal_client.ts';
import { parseXtreamSeriesInfo } from '#sources/xtream/series_info.ts';
import type { XtreamClient } from '#sources/xtream/xtream_client.ts';

export interface DeviceSources {
  portal: StalkerPortalClient;
  m3u: DeviceM3uCatalog;
  xtream: XtreamClient;
}

/** Loads seasons and episodes from the playlist's own source, without the backend. Returns null on any failure. */
export async function deviceSeriesDetail(
  sources: DeviceSources,
  seriesId: number,
): Promise<SeriesDetail | null> {
  const { portal, m3u, xtream } = sources;
  try {
    if (portal.hasCredentials) return await portal.portalSeriesInfo(seriesId);
    const answer = m3u.hasSource
      ? await m3u.deviceSeriesInfo(seriesId)
      : await xtream.fetchXtreamSeriesInfo(seriesId);
    return isObject(answer) && Object.keys(answer).length > 0 ? parseXtreamSeriesInfo(answer) : null;
  } catch (error) {
    ignoreExpectedFailure(error);
    return null;
  }
}
