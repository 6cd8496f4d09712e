/*
 * Draws what covers the picture while the viewer touches it or waits: gesture signs, the button
 * that ends the lock, the panel for a failed stream and the loading logo. State comes in through
 * useNotifier selectors on the touch controls, their jumps and the page, and taps go back out as
 * calls such as toggleLock, retry and exitPlayer. No component here holds state of its own. Two of
 * them use a changing React key to remount an element, which is how its animation starts again.
 */
import type { CSSProperties } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { CommandToCopy } from '#kit/controls/command_to_copy.tsx';
import { useKit } from '#kit/kit_services.ts';
import { tierScaledShadows } from '#kit/motion/device_tier.ts';
import { PressScale } from '#kit/motion/press_scale.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import logo from '#kit/theme/logo.svg';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './covers.module.css';
import type { TouchControls } from './touch_controls.ts';
import { edgeStripWidth } from './touch_gestures.ts';
import { ChannelSteps } from './transport_row.tsx';

/** The indicators shown during a gesture. */
export function GestureSigns({ controls }: { controls: TouchControls }) {
  // A volume of null means that no level is to be shown, while 0 is a real level that still draws
  // the indicator. Hence the test against null below instead of a plain truth test.
  const { isBoosted, volume } = useNotifier(controls, ({ view }) => view);
  // FilmJumps adds up double taps on one side and sets this back to null 800 ms after the last
  // one. The sum is part of the key below, so a second tap on the right, going from 10 to 20,
  // mounts a new indicator instead of changing the text of the old one.
  const tapJump = useNotifier(controls.jumps, (jumps) => jumps.tapJump);
  return (
    <>
      {tapJump && <DoubleTapSeekIndicator key={`${tapJump.side}${tapJump.seconds}`} {...tapJump} />}
      {volume !== null && <VolumeLevelIndicator level={volume} />}
      {isBoosted && (
        <div className={styles.boost} role="status">
          <AppIcon glyph="fastForward" size={18} mirrored={false} />
          2x
        </div>
      )}
    </>
  );
}

/**
 * The sign is written by hand and the number made absolute, so -20 reads "-20s" and 20 reads
 * "+20s". The width comes from edgeStripWidth, which belongs to the gesture code, and is worked
 * out from the window's width at render.
 */
const DoubleTapSeekIndicator = ({ side, seconds }: { side: 'left' | 'right'; seconds: number }) => (
  <div
    className={styles.jump}
    data-side={side}
    style={{ width: edgeStripWidth(innerWidth) }}
    role="status"
    dir="ltr"
  >
    <AppIcon glyph={side === 'left' ? 'rewind' : 'fastForward'} size={36} mirrored={false} />
    {`${seconds < 0 ? '-' : '+'}${Math.abs(seconds)}s`}
  </div>
);

/**
 * The level is a fraction, so 0.456 reads 46%. The stylesheet gets the unrounded value as a custom
 * property, which CSSProperties does not declare, hence the cast.
 */
const VolumeLevelIndicator = ({ level }: { level: number }) => (
  <div className={styles.volume} role="status" style={{ '--level': level } as CSSProperties}>
    <AppIcon glyph={level > 0 ? 'volume' : 'silence'} size={20} mirrored={false} />
    <i />
    {Math.round(level * 100)}%
  </div>
);

/**
 * Fades to a faint icon, and lights up again when the locked screen is touched. An
 * error pushes it to the top.
 */
export function UnlockButton({ controls, isRaised }: { controls: TouchControls; isRaised: boolean }) {
  const { t } = useTranslation();
  // Used as the key of the button's wrapper: a new value remounts it, and the fade begins again
  // from full brightness.
  const touches = useNotifier(controls, ({ view }) => view.lockedTouches);
  return (
    <div className={styles.centre} data-raised={isRaised || undefined}>
      <div key={touches} className={styles.unlock}>
        <PressScale scale={0.9} onTap={() => controls.toggleLock()} label={t('playerControls.unlock')}>
          <span>
            <AppIcon glyph="lock" size={26} />
          </span>
        </PressScale>
      </div>
    </div>
  );
}

/**
 * Shows the error sign once, in one of two places: between the channel steps when there are any,
 * otherwise inside the message. The alert role covers the message and its buttons but not the
 * steps.
 */
export function ErrorPanel({ controls, message }: { controls: TouchControls; message: string }) {
  const { t } = useTranslation();
  const { page } = controls;
  const title = useNotifier(page, ({ view }) => view.title);
  const command = useNotifier(page, ({ view }) => view.errorCommand);
  // One channel alone leaves nowhere to step to, so the steps need at least two.
  const hasSteps = useNotifier(page, ({ view }) => view.zapChannels.length > 1);
  const sign = <AppIcon glyph="error" size={48} colour="var(--error-colour)" />;
  return (
    <div className={styles.error} data-steps={hasSteps || undefined}>
      {/* Where the transport row has them too, so that a mouse can step on over a dead channel without
          moving. */}
      {hasSteps && (
        <ChannelSteps controls={controls}>
          <span className={styles.sign}>{sign}</span>
        </ChannelSteps>
      )}
      <div className={styles.message} role="alert">
        {!hasSteps && sign}
        <h2 dir="auto">{title}</h2>
        <p>{message}</p>
        {command && <CommandToCopy command={command} />}
        <div className={styles.ways}>
          <ActionButton label={t('playerControls.close')} variant="text" onPress={() => page.exitPlayer()} />
          <ActionButton
            label={t('playerControls.retry')}
            icon="retry"
            variant="primary"
            onPress={() => page.retry()}
          />
        </div>
      </div>
    </div>
  );
}

/** Pulses while the stream buffers and no other spinner is visible. */
export function LoadingLogo() {
  const { performanceTier } = useKit().device;
  // The shadow depends on the device's performance tier and reaches the stylesheet as a custom
  // property.
  const glow = tierScaledShadows(performanceTier, [{ colour: '#7b73ff4d', blur: 30, spread: 5 }]);
  return (
    <div className={styles.centre} role="status">
      <span className={styles.logo} data-moves style={{ '--glow': glow } as CSSProperties}>
        <img src={logo} alt="" />
      </span>
    </div>
  );
}
