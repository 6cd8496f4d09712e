import type { ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import styles from './glass_panel.module.css';

/** A tinted panel. It is translucent only on the fastest devices. */
export function GlassPanel({
  cornerRadius,
  tint,
  children,
}: {
  cornerRadius: number;
  tint: string;
  children: ReactNode;
}) {
  const { performanceTier } = useKit().device;
  return (
    <div
      className={`${styles.panel} ${performanceTier === 'high' ? styles.blurred : ''}`}
      style={{ borderRadius: cornerRadius, background: tint }}
    >
      {children}
    </div>
  );
}
