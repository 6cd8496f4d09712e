import type { Places } from '../places.ts';

/** An invitation can come before there is an account: the code then waits for it. */
export default {
  links: {
    invite: {
      isImmediate: true,
      async open(link, { partnerCodes, session }) {
        await partnerCodes.savePending(link.searchParams.get('code') ?? '', 'link');
        if (session.hasSession()) await partnerCodes.claimPending();
      },
    },
  },
} satisfies Places;
