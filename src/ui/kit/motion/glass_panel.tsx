import type { ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import styles from './glass_panel.module.css';

/** Tinted glass; only the fastest devices see through it. */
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
