/**
 * Whose library it is. Without a profile the backend answers for the main one, and
 * nothing is stored on the device.
 */
export interface Viewer {
  readonly userId: string;
  readonly profileId: string | null;
}
