/**
 * Whether an address or identity belongs to another user. The account service
 * reports this only in its message.
 */
export const isTaken = (error: unknown) =>
  error instanceof Error && /already (linked|registered|been registered)|already exists/i.test(error.message);
