/*
 * Two snack bar looks with equal duration, differing in background and icon.
 */
import type { SnackBarOptions } from '#kit/overlays/snack_bars.ts';

export const SUCCEEDED: SnackBarOptions = { durationMs: 4000, background: '#0a6b51', icon: 'checkCircle' };
export const FAILED: SnackBarOptions = { durationMs: 4000, background: '#96263f', icon: 'error' };
