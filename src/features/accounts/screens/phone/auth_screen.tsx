export interface AuthScreenProps {
  /** Resolves when another page stands in the place of this one. */
  onSignedIn: () => Promise<void>;
  /** Signed in with an account that is new, and needs no confirmation. */
  onRegistered: (displayName: string) => void;
}

export function AuthScreen(_: AuthScreenProps) {
  return <h1>Korvello</h1>;
}
