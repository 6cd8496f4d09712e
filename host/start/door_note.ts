import { randomBytes } from 'node:crypto';
import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** What lets an open page go on after a restart. */
export interface DoorNote {
  /** Guards every call. */
  secret: string;
  /** Stands in the address that is opened and printed, where others may read it: only our own user can use it. */
  ticket: string;
  port?: number;
}

export function readDoorNote(own: string): DoorNote {
  try {
    const { secret, ticket, port } = JSON.parse(readFileSync(noteOf(own), 'utf8'));
    if (isKey(secret) && isKey(ticket)) return { secret, ticket, ...(Number.isInteger(port) && { port }) };
  } catch {
    // None yet, or broken: open pages have to be opened anew, and nothing else is lost.
  }
  return { secret: freshKey(), ticket: freshKey() };
}

export function writeDoorNote(own: string, note: DoorNote) {
  writeFileSync(`${noteOf(own)}.new`, JSON.stringify(note), { mode: 0o600 });
  renameSync(`${noteOf(own)}.new`, noteOf(own));
}

const noteOf = (own: string) => join(own, 'door.json');
const freshKey = () => randomBytes(32).toString('base64url');
const isKey = (value: unknown) => typeof value === 'string' && value.length === freshKey().length;
