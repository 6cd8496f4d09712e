/** The accounts say in words only that an address or identity belongs to somebody else. */
export const isTaken = (error: unknown) =>
  error instanceof Error && /already (linked|registered|been registered)|already exists/i.test(error.message);
