import { measure } from '../../e2e/measure.ts';
import { connectPlatform } from '../../src/platform/bridge.ts';
import { createSourceWork } from '../../src/sources/source_work.ts';
import { XtreamClient } from '../../src/sources/xtream/xtream_client.ts';
import { xtreamCredentials } from '../../src/sources/xtream/xtream_credentials.ts';

const platform = await connectPlatform();
const client = new XtreamClient({ platform, work: createSourceWork(platform) });

const xtreamTools = { client, xtreamCredentials, measure };
declare global {
  var xtream: typeof xtreamTools;
}
globalThis.xtream = xtreamTools;
