import type { TransferError } from '#platform/contract.ts';

const TEXTS = {
  network: 'downloads.errorNetwork',
  refused: 'downloads.errorRefused',
  changed: 'downloads.errorRefused',
  'not-video': 'downloads.errorNotVideo',
  'disk-full': 'downloads.errorDiskFull',
  'too-large': 'downloads.quotaReached',
  other: 'downloads.failed',
} as const satisfies Record<TransferError, string>;

export const transferErrorText = (error: TransferError | null) => TEXTS[error ?? 'other'];
