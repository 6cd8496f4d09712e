/*
 * Connects the platform, builds the provider client on it and puts both client and measuring
 * functions on globalThis.xtream, where the benchmark calls them through page.evaluate.
 */
import { askWhole } from '#core/net/whole_answer.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { createProviderWork } from '#provider/provider_work.ts';
import { XtreamClient } from '#provider/xtream/xtream_client.ts';
import { xtreamCredentials } from '#provider/xtream/xtream_credentials.ts';
import { measure } from '../../e2e/support/measure.ts';
import type { GroupingTimes } from '../xtream_grouping.ts';

const platform = await connectPlatform();
const client = new XtreamClient({ platform, work: createProviderWork(platform) });

async function measureGroupingInWorker(address: string) {
  const { bytes } = await askWhole(platform.http, { address });
  // The list is downloaded before the worker exists, so neither download nor start counts in its
  // times.
  const worker = new Worker(new URL('./grouping.worker.ts', import.meta.url), { type: 'module' });
  return new Promise<GroupingTimes>((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = reject;
    // Without a transfer list the bytes are copied, which happens before the worker begins to
    // measure.
    worker.postMessage(bytes);
  }).finally(() => worker.terminate());
}

const xtreamTools = { client, xtreamCredentials, measure, measureGroupingInWorker };
declare global {
  var xtream: typeof xtreamTools;
}
globalThis.xtream = xtreamTools;
