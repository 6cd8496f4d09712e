/*
 * Lays out the live controls and routes the vertical arrow keys between three focus targets: the
 * back button, the channel strip and the button row. Visibility and focus requests come from the
 * remote's view, and key presses go back to the remote, which restarts its hide timer. The bar
 * stays mounted while hidden and is made inert instead.
 */
import { type CSSProperties, useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { useFocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { consume } from '#kit/focus/remote_keys.ts';
import { useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { tierScaledDuration } from '#kit/motion/device_tier.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './control_bar.module.css';
import { KeyRow } from './key_row.tsx';
import { LiveHeader } from './live_header.tsx';
import type { LiveRemote } from './live_remote.ts';
import { TvChannelStrip } from './tv_channel_strip.tsx';
import { useLiveKeys } from './use_live_keys.ts';

/**
 * The header, the channel strip and the button row. Up and Down move between them, and each remembers its
 * position. Nothing in the bar can be focused while it is hidden.
 */
export function ControlBar({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  const { isCompact, page } = remote;
  const isShown = useNotifier(remote, ({ view }) => view.isShown);
  const calls = useNotifier(remote, ({ view }) => view.calls);
  const [back, strip, row] = [useFocusNode(), useListFocus(), useFocusNode()];
  const isRowFocused = useHasFocus(row);
  // The count starts at 0, so nothing is focused until showControls raises it. A layout effect
  // runs after the DOM update, when inert is already gone; an inert row could not take the focus.
  useLayoutEffect(() => {
    if (calls > 0) row.requestFocus();
  }, [row, calls]);
  const fadeMs = tierScaledDuration(page.services.device.performanceTier, 300);
  return (
    <div
      className={styles.bar}
      data-compact={isCompact || undefined}
      data-testid="controls"
      inert={!isShown}
      data-player-controls={isShown || undefined}
      onKeyDownCapture={(event) => {
        // The capture phase sees keys before the buttons do, including those a child handles and
        // handleKey never receives. Each key must also pass through isHasty, because any key other
        // than OK ends the quiet period there. An OK within 350 ms of showControls is consumed
        // here.
        remote.stay();
        if (remote.isHasty(event)) consume(event);
      }}
      style={{ '--fade': `${fadeMs}ms` } as CSSProperties}
    >
      <div className={styles.top}>
        <TvKeyHandler
          onKey={({ key }) => {
            if (key !== 'ArrowDown') return false;
            // The strip may have no element to focus, in which case Down goes straight to the
            // button row.
            (strip.element ? strip : row).requestFocus();
            return true;
          }}
        >
          <LiveHeader remote={remote} backNode={back} />
        </TvKeyHandler>
      </div>
      <div className={styles.bottom}>
        <TvKeyHandler
          onKey={({ key }) => {
            if (key !== 'ArrowDown' && key !== 'ArrowUp') return false;
            (key === 'ArrowUp' ? back : row).requestFocus();
            return true;
          }}
        >
          <TvChannelStrip remote={remote} focus={strip} />
        </TvKeyHandler>
        {!isCompact && (
          <h3 className={styles.caption} data-active={isRowFocused || undefined}>
            {t('playerControls.actionsRow')}
          </h3>
        )}
        <KeyRow
          keys={useLiveKeys(remote)}
          node={row}
          isCompact={isCompact}
          onUp={() => (strip.element ? strip : back).requestFocus()}
        />
      </div>
    </div>
  );
}
