import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { PressScale } from '#kit/motion/press_scale.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { TouchControls } from './touch_controls.ts';
import styles from './transport_row.module.css';

interface RowProps {
  controls: TouchControls;
  /** On a phone a channel has no play button here, to leave room for its strip. A replay has one. */
  canPause: boolean;
  isBusy: boolean;
}

/** The round buttons in the middle. Back is on the left in all languages. */
export function PhoneTransportRow({ controls, canPause, isBusy }: RowProps) {
  const { t } = useTranslation();
  const { isLive } = controls.page;
  const play = <PlayButton controls={controls} isBusy={isBusy} size={isLive ? 76 : 68} />;
  if (isLive) return <ChannelSteps controls={controls}>{canPause && play}</ChannelSteps>;
  const back = (seconds: 10 | 30) => (
    <RoundButton
      glyph={`back${seconds}`}
      label={t('playerControls.rewindSeconds', { count: seconds })}
      size={seconds === 10 ? 50 : 42}
      onTap={() => controls.jumps.by(-seconds)}
    />
  );
  const forward = (seconds: 10 | 30) => (
    <RoundButton
      glyph={`forward${seconds}`}
      label={t('playerControls.forwardSeconds', { count: seconds })}
      size={seconds === 10 ? 50 : 42}
      onTap={() => controls.jumps.by(seconds)}
    />
  );
  return (
    <div className={styles.row}>
      {back(30)}
      {back(10)}
      {play}
      {forward(10)}
      {forward(30)}
    </div>
  );
}

/** The buttons for the previous and the next channel, with something 76 px wide or nothing between them. */
export function ChannelSteps({ controls, children }: { controls: TouchControls; children: ReactNode }) {
  const { t } = useTranslation();
  const step = (by: 1 | -1) => () => {
    selectionHaptic();
    controls.stepByButton(by);
  };
  return (
    <div className={styles.row} data-compact={!children || undefined}>
      <RoundButton glyph="previous" label={t('playerControls.previousChannel')} size={52} onTap={step(-1)} />
      {children}
      <RoundButton glyph="next" label={t('playerControls.nextChannel')} size={52} onTap={step(1)} />
    </div>
  );
}

function PlayButton({ controls, isBusy, size }: Pick<RowProps, 'controls' | 'isBusy'> & { size: number }) {
  const { t } = useTranslation();
  const { engine, parts } = controls.page;
  // The pause during scrubbing is not shown as a pause.
  const isPlaying = useNotifier(engine, ({ state }) => state.isPlaying || controls.jumps.isScrubbing);
  return (
    <div className={styles.play}>
      <RoundButton
        glyph={isPlaying ? 'pause' : 'play'}
        label={t(isPlaying ? 'playerControls.pause' : 'playerControls.play')}
        size={size}
        onTap={() => {
          lightHaptic();
          parts.liveEdge.togglePlayPause();
        }}
      />
      {isBusy && (
        <span className={styles.ring}>
          <Spinner size={size + 10} stroke={3} />
        </span>
      )}
    </div>
  );
}

const RoundButton = ({
  glyph,
  label,
  size,
  onTap,
}: {
  glyph: Glyph;
  label: string;
  size: number;
  onTap: () => void;
}) => (
  <PressScale scale={0.9} durationMs={100} onTap={onTap} label={label}>
    <span className={styles.button} style={{ width: size, height: size }}>
      <AppIcon glyph={glyph} size="58%" mirrored={false} />
    </span>
  </PressScale>
);
