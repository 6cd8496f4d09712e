import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { readDoorNote, writeDoorNote } from './door_note.ts';

it('keeps the keys and the port of a file that has no greeting yet, so that open pages stay valid', () => {
  const own = mkdtempSync(join(tmpdir(), 'korvello-note-'));
  const { note } = readDoorNote(own);
  const { greeting, ...former } = { ...note, port: 4870 };
  writeFileSync(join(own, 'door.json'), JSON.stringify(former));
  const updated = readDoorNote(own);
  expect(updated).toEqual({ note: { ...former, greeting: expect.any(String) }, isStored: false });
  expect(updated.note.greeting).not.toBe(greeting);
  writeDoorNote(own, updated.note);
  expect(readDoorNote(own)).toEqual({ ...updated, isStored: true });
  rmSync(own, { recursive: true });
});
