import { DeepLinks } from '../links/deep_links.ts';
import type { Builders } from '../services.ts';

interface LinkServices {
  readonly deepLinks: DeepLinks;
}
declare module '../services.ts' {
  interface Services extends LinkServices {}
}

export default {
  deepLinks: (services) => new DeepLinks(services),
} satisfies Builders<LinkServices>;
