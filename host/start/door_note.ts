import { randomBytes } from 'node:crypto';
import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Saved between starts, so that an open page can reconnect after the host restarts. */
export interface DoorNote {
  /** Guards every call. */
  secret: string;
  /** Part of the opened and printed address. Others may see it, so it works only for our own user. */
  ticket: string;
  /** By which an open page recognises the host. Unlike the others, it is never sent to whoever has taken the port. */
  greeting: string;
  port?: number;
}

/** Keys that are missing are made, and have to be written. */
export function readDoorNote(own: string): { note: DoorNote; isStored: boolean } {
  const fresh = { secret: freshKey(), ticket: freshKey(), greeting: freshKey() };
  try {
    const { secret, ticket, greeting, port } = JSON.parse(readFileSync(noteOf(own), 'utf8'));
    const stored = { secret, ticket, ...(Number.isInteger(port) && { port }) };
    if (isKey(secret) && isKey(ticket))
      return isKey(greeting)
        ? { note: { ...stored, greeting }, isStored: true }
        : { note: { ...fresh, ...stored }, isStored: false };
  } catch {
    // The file is missing or damaged. Open pages must be reopened, and nothing else is lost.
  }
  return { note: fresh, isStored: false };
}

export function writeDoorNote(own: string, note: DoorNote) {
  writeFileSync(`${noteOf(own)}.new`, JSON.stringify(note), { mode: 0o600 });
  renameSync(`${noteOf(own)}.new`, noteOf(own));
}

const noteOf = (own: string) => join(own, 'door.json');
const freshKey = () => randomBytes(32).toString('base64url');
const isKey = (value: unknown) => typeof value === 'string' && value.length === freshKey().length;
