/** The colours that carry meaning in the monitoring views. */
export const TONES = {
  green: '#22c55e',
  teal: '#06d6a0',
  amber: '#f59e0b',
  red: '#ef4444',
  alarm: '#ef476f',
  indigo: '#818cf8',
  accent: '#7b73ff',
  blue: '#60a5fa',
  grey: '#9ca3af',
  channels: '#64d2ff',
  movies: '#ff9f0a',
  series: '#bf5af2',
} as const;
