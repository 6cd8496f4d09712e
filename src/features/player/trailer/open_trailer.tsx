/*
 * Reads the trailer's address first, then shows the sheet or leaves the application, depending on
 * whether the video can be embedded and on what the sheet closes with.
 */
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { readTrailerAddress } from './trailer_address.ts';
import { TrailerSheet } from './trailer_sheet.tsx';

/**
 * Plays a YouTube trailer in a sheet and opens other web addresses outside. Resolves
 * when the sheet has closed.
 */
export async function openTrailer(
  screen: ScreenContext,
  { platform }: Pick<KitServices, 'platform'>,
  title: string,
  address: string,
) {
  const { settings } = await platform.device.launch();
  // One slash at the end is dropped, because `readTrailerAddress` and `TrailerSheet` each add
  // their own before the video id.
  const embedUrl = settings.KORVELLO_TRAILER_EMBED_URL?.replace(/\/$/, '');
  const trailer = readTrailerAddress(address, embedUrl);
  if (!trailer) return;
  const { videoId, trailerUrl } = trailer;
  // Evaluated from left to right: without a video id or an embed address, no sheet appears and the
  // address opens outside at once.
  const opensOutside =
    !videoId ||
    !embedUrl ||
    (await showAdaptiveSheet<boolean>(
      screen,
      <TrailerSheet title={title} videoId={videoId} embedUrl={embedUrl} />,
      {
        maxWidth: 880,
        heightFactor: 0.94,
      },
    ));
  if (opensOutside) await platform.device.openOutside(trailerUrl).catch(ignoreExpectedFailure);
}
