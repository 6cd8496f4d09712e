import type { ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import styles from './remote_stop.module.css';
import { TvFocusable } from './tv_focusable.tsx';

/** Lets a remote stop at, and so scroll to, content that has nothing to press. */
export function RemoteStop({ children }: { children: ReactNode }) {
  if (!useKit().device.isTvDevice) return children;
  return (
    <TvFocusable>
      {(focused) => (
        <div className={styles.stop} data-focused={focused || undefined}>
          {children}
        </div>
      )}
    </TvFocusable>
  );
}
