/** A preference that each user of this device has for himself. */
export const userScopedKey = (key: string, userId: string | null) => (userId ? `${key}_${userId}` : key);
