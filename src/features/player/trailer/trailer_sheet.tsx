/*
 * Embeds a trailer and follows its status, which decides between the frame, a loading note beside
 * it and a failure note in its place. Every button closes the route with a boolean, and
 * `openTrailer` waits for that result to decide whether to open the address outside.
 */
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './trailer_sheet.module.css';
import { useEmbeddedPlayer } from './use_embedded_player.ts';

interface TrailerSheetProps {
  title: string;
  /**
   * Goes into the path as it is, without encoding. `readTrailerAddress` lets through only ids of
   * eleven letters, digits, underscores or hyphens.
   */
  videoId: string;
  /** The address under which the embed page of a video lies. */
  embedUrl: string;
}

/** Closes with true when the viewer wants to open the trailer outside the application. */
export function TrailerSheet({ title, videoId, embedUrl }: TrailerSheetProps) {
  const { t } = useTranslation();
  const route = useRoute();
  const { isTvDevice } = useKit().device;
  const isInDialog = useIsInsideAppSheet();
  // `enablejsapi=1` makes YouTube's player exchange messages with the page around it, on which the
  // status depends. `origin` names that page and is set through `searchParams`, which encodes its
  // colon and slashes.
  const address = new URL(`${embedUrl}/${videoId}?enablejsapi=1&autoplay=1&playsinline=1`);
  address.searchParams.set('origin', location.origin);
  // Only scheme, host and port are passed on, without the path or query, since that is the form in
  // which a message event gives its origin.
  const { frame, status } = useEmbeddedPlayer(address.origin);
  // Returns a handler, so `close(true)` in the markup closes nothing until the button is pressed.
  const close = (opensOutside: boolean) => () => {
    lightHaptic();
    route.close(opensOutside);
  };
  // While loading, the frame has to stay mounted beneath the note, or the video could not load.
  // After a failure it is removed. The sandbox does not allow popups, so the way to YouTube is
  // through the sheet's own buttons.
  return (
    <section className={styles.sheet} data-in-dialog={isInDialog || undefined} aria-label={title}>
      {!isInDialog && <i className={styles.handle} />}
      <div className={styles.player}>
        {status === 'failed' ? (
          <div className={styles.note} role="alert">
            <AppIcon glyph="trailer" size={36} />
            <p>{t('playerControls.openInYouTube')}</p>
            <ActionButton
              label={t('playerControls.openYouTube')}
              icon="play"
              variant="primary"
              onPress={close(true)}
            />
          </div>
        ) : (
          <iframe
            ref={frame}
            title={t('mediaDetail.officialTrailer')}
            src={address.href}
            allow="autoplay; encrypted-media; fullscreen"
            sandbox="allow-scripts allow-same-origin"
            referrerPolicy="strict-origin"
            // Inside the frame the remote's keys would never come back to the application.
            inert={isTvDevice}
          />
        )}
        {status === 'loading' && (
          <div className={styles.note} role="status">
            <Spinner size={32} stroke={3} />
            <p>{t('playerControls.loadingTrailer')}</p>
          </div>
        )}
      </div>
      <footer>
        <div>
          <h2>{title}</h2>
          <p>{t('mediaDetail.officialTrailer')}</p>
        </div>
        <IconButton glyph="openOutside" label={t('playerControls.openYouTube')} onPress={close(true)} />
        <ActionButton label={t('common.close')} onPress={close(false)} autofocus />
      </footer>
    </section>
  );
}
