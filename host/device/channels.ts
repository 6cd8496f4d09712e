import { type ChannelCalls, Failure, type PageFunctions } from '#platform/contract.ts';
import type { Ability, PageLink } from '../abilities.ts';

/** A channel's handlers by method name. `page` is the caller. */
export type ChannelMethods = Record<string, (argument: unknown, page: PageFunctions) => unknown>;

/** The named channels of the native side. Each module of the host adds its own when it is made. */
export class NativeChannels implements Ability<ChannelCalls> {
  readonly #channels = new Map<string, ChannelMethods>();
  readonly #pages = new Set<PageFunctions>();

  add(channel: string, methods: ChannelMethods) {
    this.#channels.set(channel, methods);
  }

  /** Calls the handler of every open page and ignores their errors. */
  async call(channel: string, method: string, argument?: unknown) {
    await Promise.allSettled([...this.#pages].map((page) => page.channelCalled(channel, method, argument)));
  }

  connect({ page, gone }: PageLink): ChannelCalls {
    this.#pages.add(page);
    gone.addEventListener('abort', () => this.#pages.delete(page), { once: true });
    return {
      channelInvoke: async (channel, method, argument) => {
        const methods = this.#channels.get(channel) ?? {};
        if (!Object.hasOwn(methods, method)) throw new Failure('unsupported', `${channel} has no ${method}`);
        return methods[method]?.(argument, page);
      },
    };
  }
}
