/*
 * Opens an input session when the panel mounts and stops it at unmount. The session's state
 * decides between a spinner, an error with a retry, and the address. An address on this machine
 * gets a button that opens it, while one elsewhere gets a QR code. What arrives is passed to the
 * latest `onReceived`.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isThisMachine } from '#core/net/this_machine.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TvInputPayload } from '#features/playlists';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvQrTile } from '#kit/tv_dialogs/tv_qr_tile.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useSetUp } from '../../onboarding_services.ts';
import { TvInputApi } from '../../services/tv_input_api.ts';
import { TvInput } from '../../stores/tv_input.ts';
import styles from './tv_input_screen.module.css';

/**
 * Shows the address of a page on which a phone can type the playlist, and hands over what arrives. Where no
 * phone can reach the page, it is opened in a browser of this machine.
 */
export function TvInputScreen({ onReceived }: { onReceived: (payload: TvInputPayload) => void }) {
  const { t } = useTranslation();
  const { http } = useSetUp();
  const { platform } = useKit();
  // The input object outlives single renders, so it reads the callback from this ref on arrival.
  // Holding the prop directly would tie it to the one from the first render.
  const receive = useRef(onReceived);
  // Has no dependency list, so it runs after every render. It stands before the effect that starts
  // the input, so the ref is current by then.
  useEffect(() => {
    receive.current = onReceived;
  });
  // Created once per mount; the effect below depends on it and would otherwise stop and restart
  // the session at each render.
  const [input] = useState(() => new TvInput(new TvInputApi(http), (payload) => receive.current(payload)));
  useEffect(() => {
    void input.startTvInput();
    return () => input.stop();
  }, [input]);
  const session = useNotifier(input, (i) => i.session);
  const hasReceived = useNotifier(input, (i) => i.hasReceived);
  // False until a session is open, so loading and failure show the texts for a phone.
  const isHere = session.kind === 'open' && isThisMachine(session.url);
  // The address is shown without its scheme to make it shorter to read, but the QR code and the
  // browser get it in full. It is kept left to right, also in a right-to-left layout. Receiving
  // something only changes the line below; the address stays while the session is open.
  return (
    <aside className={styles.panel}>
      <h2>
        <AppIcon glyph={isHere ? 'computer' : 'phone'} size="1.2em" colour="var(--light-accent-colour)" />
        {t(isHere ? 'tvInput.titleHere' : 'tvInput.title')}
      </h2>
      <p>{t(isHere ? 'tvInput.bodyHere' : 'tvInput.body')}</p>
      <div className={styles.session}>
        {session.kind === 'loading' && <Spinner size={28} colour="var(--accent-colour)" />}
        {session.kind === 'failed' && (
          <>
            <p>{t('tvInput.error')}</p>
            <ActionButton label={t('tvInput.retry')} onPress={() => void input.startTvInput()} />
          </>
        )}
        {session.kind === 'open' && (
          <>
            {isHere ? (
              <ActionButton
                label={t('tvInput.open')}
                onPress={() => void platform.device.openOutside(session.url).catch(ignoreExpectedFailure)}
              />
            ) : (
              <TvQrTile text={session.url} size={170} />
            )}
            <b dir="ltr">{session.url.replace(/^https?:\/\//, '')}</b>
            <output data-received={hasReceived || undefined}>
              <AppIcon glyph={hasReceived ? 'checkCircle' : 'time'} size="1.2em" />
              {t(`tvInput.${hasReceived ? 'received' : isHere ? 'waitingHere' : 'waiting'}`)}
            </output>
          </>
        )}
      </div>
    </aside>
  );
}
