import type { TvFocusCardProps } from '../focus/tv_focus_card.tsx';

type CardSettings = Pick<TvFocusCardProps, 'shape' | 'cornerRadius' | 'focusScale' | 'scrollAlignment'>;

/** Card presets for television controls: `<TvFocusCard {...tvControlCards.moodClose} onSelect={…}>`. */
export const tvControlCards = {
  actorFilterChip: { shape: 'button', cornerRadius: 15, focusScale: 1, scrollAlignment: 0.5 },
  moodChat: { shape: 'button', cornerRadius: 999 },
  moodClose: { shape: 'button', cornerRadius: 22 },
  moodIcon: { shape: 'button', cornerRadius: 12 },
  exitReason: { shape: 'list', cornerRadius: 12 },
  dialogActionRow: { shape: 'bare', cornerRadius: 12 },
  feature: { shape: 'poster', cornerRadius: 18 },
  /** Round: `cornerRadius` is half the size of the button. */
  transport: { shape: 'button' },
  detailPill: { shape: 'button', cornerRadius: 999, scrollAlignment: 0.85 },
} as const satisfies Record<string, CardSettings>;
