/** The key of a preference that is kept per user. */
export const userScopedKey = (key: string, userId: string | null) => (userId ? `${key}_${userId}` : key);
