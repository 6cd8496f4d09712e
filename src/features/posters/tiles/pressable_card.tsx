import type { CSSProperties, ReactNode } from 'react';
import styles from './tiles.module.css';

/** A tile for touch and mouse that shrinks while pressed. Without `onTap` it is inert. */
export function PressableCard({
  children,
  onTap,
  label,
  liftOnHover = false,
  onPrefetch,
  className = '',
  style,
}: {
  children: ReactNode;
  onTap?: (() => void) | undefined;
  label: string;
  liftOnHover?: boolean;
  /** Called before the tap: with true when a press starts, with false when a mouse enters. */
  onPrefetch?: ((immediate: boolean) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}) {
  const shared = { className: `${styles.pressable} ${className}`, style, children };
  if (!onTap) return <div role="img" aria-label={label} {...shared} />;
  return (
    <button
      type="button"
      aria-label={label}
      data-lifts={liftOnHover || undefined}
      onClick={onTap}
      onPointerEnter={({ pointerType }) => pointerType === 'mouse' && onPrefetch?.(false)}
      onPointerDown={() => onPrefetch?.(true)}
      {...shared}
    />
  );
}
