import { join } from 'node:path';
import type { PageFunctions, TransferCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';
import type { ProviderLines } from '../requests/provider_line.ts';
import { hasInternetFor } from '../requests/reaches_internet.ts';
import { TransferQueue } from './transfer_queue.ts';

export interface TransferOptions {
  folders: Folders;
  lines: ProviderLines;
  /** Tests have shorter seconds than the pauses between attempts are meant for. */
  transferSecondMs?: number | undefined;
}

/** Transfers belong to the host and not to a page, so they go on while the page is reloaded. */
export function createTransfers({
  folders,
  lines,
  transferSecondMs,
}: TransferOptions): Ability<TransferCalls> {
  const pages = new Set<PageFunctions>();
  const queue = new TransferQueue({
    folder: join(folders.support, 'downloads'),
    lines,
    hasInternetFor,
    secondMs: transferSecondMs,
    onReport(report) {
      for (const page of pages) page.transferReported(report);
    },
  });
  return {
    connect({ page, gone }) {
      pages.add(page);
      gone.addEventListener('abort', () => pages.delete(page));
      return {
        transferStart: async (request) => queue.start(request),
        transferAnyway: async (id) => queue.loadAnyway(id),
        transferStop: (id) => queue.stop(id),
        transferList: async () => queue.ids,
      };
    },
    isBusy: () => queue.isReceiving,
    close: () => queue.close(),
  };
}
