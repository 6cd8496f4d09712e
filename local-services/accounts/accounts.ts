/*
 * Signs people up and in, and keeps their accounts, mail links and one-time codes as records found
 * by key prefix. An account sits under account/ with its sessions inside it, while email/ and
 * identity/ records hold its id, so a lookup by address or identity takes two reads. Methods that
 * identify someone hand back an account or its id, and startSession turns that id into an access
 * token and a refresh token. Both depend on the stored session, so deleting it cuts them off.
 * Expected failures are thrown as Refusal, with a status and code for the HTTP answer.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS, MINUTE_MS } from '../durations.ts';
import type { Records } from '../records.ts';
import { recordOf, textOf } from '../unknown.ts';
import { Mails } from './mails.ts';
import {
  hashPassword,
  isPassword,
  isSame,
  isVerifier,
  mac,
  randomWord,
  readToken,
  signToken,
} from './tokens.ts';

/**
 * The stored form of an account, which holds the password hash and the session keys. Clients get
 * the result of describeUser instead, which leaves both out.
 */
export interface Account {
  id: string;
  email: string | null;
  password: string | null;
  createdAt: string;
  confirmedAt: string | null;
  /** The address that a guest or a change of address asked for, until it is confirmed by mail. */
  newEmail: string | null;
  isGuest: boolean;
  metadata: Record<string, unknown>;
  providers: string[];
  /**
   * By session id, oldest first. startSession relies on this order to drop the oldest.
   */
  sessions: Record<string, Session>;
}
interface Session {
  /**
   * The secret behind the session's refresh tokens. A token carries a mac made with it, not the
   * key itself.
   */
  key: string;
  /** Part of each refresh token. Earlier versions counted the refreshes with it, and go on where it stands. */
  turn: number;
}
/** The PKCE challenge, with which a client later proves that a code was issued to it. */
export interface Challenge {
  value: string;
  method: string;
}
type MailPurpose = 'signup' | 'recovery' | 'email_change';
interface MailLink {
  accountId: string;
  purpose: MailPurpose;
  challenge: Challenge | null;
  until: number;
}

/** An error in the format of the hosted accounts API. */
export class Refusal extends Error {
  readonly status: 400 | 401 | 403 | 404 | 422 | 429;
  readonly code: string;

  /**
   * Message and code both reach the client, in a JSON answer or in a redirect's query, so neither
   * may hold anything private.
   */
  constructor(status: Refusal['status'], code: string, message: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

const SHORTEST_PASSWORD = 6;
const HOUR_SECONDS = 3600;
const KEPT_SESSIONS = 50;
const CODE_MS = 5 * MINUTE_MS;
const MAIL_MS = DAY_MS;

export interface AccountsOptions {
  /** New addresses have to be confirmed by mail before the first sign-in. */
  confirmsAddresses: boolean;
  /** The lifetime of an access token. */
  tokenSeconds: number;
}

/** Accounts, their sessions, and their confirmation and recovery mails. */
export class Accounts {
  readonly mails: Mails;
  readonly options: AccountsOptions;
  readonly #records: Records;
  readonly #key: string;

  private constructor(records: Records, key: string, options: AccountsOptions) {
    this.#records = records;
    this.#key = key;
    this.options = options;
    this.mails = new Mails(records);
  }

  static async open(records: Records, options: Partial<AccountsOptions> = {}) {
    // Tokens outlive a restart only if the key stays the same, so the value that putOnce returns
    // is used and not the word just drawn.
    const key = await records.putOnce('token-key', randomWord(32));
    const accounts = new Accounts(records, key, {
      confirmsAddresses: false,
      tokenSeconds: HOUR_SECONDS,
      ...options,
    });
    await accounts.#forgetOldCodes().catch(() => {
      // The next start tries again, and expired codes are refused anyway.
    });
    return accounts;
  }

  /** Returns the token's account and session, or null when the token is invalid or its session has ended. */
  authenticate(token: string | undefined) {
    const claims = token ? readToken(this.#key, token) : null;
    const account = this.#records.get<Account>(`account/${textOf(claims?.sub)}`);
    const sessionId = textOf(claims?.session_id);
    // An access token that has not expired still fails once its session is gone from the account,
    // which is how signing out takes effect at once.
    return account && sessionId && account.sessions[sessionId] ? { account, sessionId } : null;
  }

  /**
   * Creates the account, or replaces the password and metadata of an unconfirmed one with the same
   * address, which keeps its id. Starts no session: the caller does that if confirmedAt is set.
   */
  async signUp(
    email: string,
    password: string,
    metadata: Record<string, unknown>,
    challenge: Challenge | null,
    redirectTo?: string,
  ) {
    const address = readEmail(email);
    checkPassword(password);
    // Hashed before the lookup, so that no wait lies between finding the account and starting to
    // write it.
    const hashed = await hashPassword(password);
    const known = this.#byEmail(address);
    if (known?.confirmedAt) throw new Refusal(422, 'user_already_exists', 'User already registered');
    const isConfirmed = !this.options.confirmsAddresses;
    // Whoever confirms the address owns it, so an unconfirmed sign-up can be taken over by the next one.
    const account = known
      ? { ...known, password: hashed, metadata }
      : createAccount({ email: address, password: hashed, metadata, providers: ['email'] });
    account.confirmedAt = isConfirmed ? account.createdAt : null;
    await this.#keep(account);
    if (!isConfirmed) await this.#mail(account, address, 'signup', challenge, redirectTo);
    return account;
  }

  async signUpGuest(metadata: Record<string, unknown>) {
    const account = createAccount({ isGuest: true, metadata });
    await this.#keep(account);
    return account;
  }

  /**
   * A malformed address gets the same refusal as a wrong password, because it is only normalized
   * here and not checked by readEmail.
   */
  async byPassword(email: string, password: string) {
    const account = this.#byEmail(email.trim().toLowerCase());
    const isRight = account?.password && (await isPassword(password, account.password));
    if (!isRight) throw new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
    // Checked after the password, so that only someone who knows the password learns that the
    // address is unconfirmed.
    if (!account.confirmedAt) throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
    return account;
  }

  /**
   * Finds or creates the account of an external identity. With `guestId`, links the identity to that account.
   */
  async byIdentity(provider: string, subject: string, email: string, guestId?: string) {
    const key = `identity/${provider}/${subject}`;
    const known = this.#records.get<Account>(`account/${this.#records.get<string>(key)}`);
    if (known && guestId && known.id !== guestId)
      throw new Refusal(422, 'identity_already_exists', 'Identity is already linked to another user');
    if (known) return known;
    const address = readEmail(email);
    const owner = this.#byEmail(address);
    // Claiming an address does not prove ownership of it.
    if (owner && owner.id !== guestId)
      throw new Refusal(422, 'email_exists', 'A user with this email address has already been registered');
    const account = this.#records.get<Account>(`account/${guestId}`) ?? createAccount({});
    account.providers = [...account.providers, provider];
    // A linked account keeps an address and a confirmation time that it already has; only gaps are
    // filled.
    account.email ??= address;
    account.confirmedAt ??= new Date().toISOString();
    account.isGuest = false;
    await Promise.all([this.#keep(account), this.#records.put(key, account.id)]);
    return account;
  }

  async startSession(accountId: string) {
    const account = this.#records.get<Account>(`account/${accountId}`);
    if (!account) throw new Refusal(403, 'user_not_found', 'User not found');
    const id = randomUUID();
    const session = { key: randomWord(), turn: 1 };
    // Keeps the last 49 sessions, since slice gets 1 - 50 = -49, so that there are at most 50 with
    // the new one. With 50 present, the oldest one ends.
    const newest = Object.entries(account.sessions).slice(1 - KEPT_SESSIONS);
    account.sessions = Object.fromEntries([...newest, [id, session]]);
    await this.#keep(account);
    return this.#describeSession(account, id);
  }

  /** Writes nothing, so that a full disk signs nobody out. A refresh token is good for as long as its session. */
  refresh(token: string) {
    // The parts are account id, session id, turn and proof, as #describeSession joins them. UUIDs
    // contain no dots, so the ids split off cleanly. Missing parts become empty and match no
    // session.
    const [accountId, sessionId = '', turn = '', proof = ''] = token.split('.');
    const account = this.#records.get<Account>(`account/${accountId}`);
    const session = account?.sessions[sessionId];
    // The turn is proved by the mac but not compared with session.turn, so a token from another
    // turn of the same session still passes.
    if (!session || !isSame(proof, mac(session.key, turn)))
      throw new Refusal(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    return this.#describeSession(account, sessionId);
  }

  async endSessions(accountId: string, sessionId: string, scope: string) {
    const account = this.#records.get<Account>(`account/${accountId}`);
    if (!account) return;
    const sessions = Object.entries(account.sessions);
    // The scope "local" ends the given session, "others" ends all but that one, and any other
    // value ends every session.
    const staying = sessions.filter(([id]) =>
      scope === 'local' ? id !== sessionId : scope === 'others' ? id === sessionId : false,
    );
    await this.#keep({ ...account, sessions: Object.fromEntries(staying) });
  }

  async change(
    { accountId, sessionId }: { accountId: string; sessionId: string },
    changes: { password?: string | undefined; email?: string | undefined; data?: unknown },
    challenge: Challenge | null,
    redirectTo?: string,
  ) {
    if (changes.password !== undefined) checkPassword(changes.password);
    const email = changes.email === undefined ? undefined : readEmail(changes.email);
    // Validation and hashing come before the account is read, so bad input changes nothing and the
    // account is not a copy from before the wait.
    const password = changes.password === undefined ? undefined : await hashPassword(changes.password);
    const account = this.#records.get<Account>(`account/${accountId}`);
    if (!account) throw new Refusal(403, 'user_not_found', 'User not found');
    if (password) {
      account.password = password;
      // A new password ends all other sessions.
      account.sessions = Object.fromEntries(
        Object.entries(account.sessions).filter(([id]) => id === sessionId),
      );
    }
    // Merges the top level only: {a: 1, b: 2} changed with {b: 3} gives {a: 1, b: 3}. Leaving a
    // key out does not delete it.
    account.metadata = { ...account.metadata, ...recordOf(changes.data) };
    if (!email || email === account.email) {
      await this.#keep(account);
      return account;
    }
    // Refuses early, before a mail goes out. #takeNewEmail checks again, as someone else may take
    // the address before the link is opened.
    this.#checkFree(email, account);
    account.newEmail = email;
    if (this.options.confirmsAddresses)
      await Promise.all([
        this.#keep(account),
        this.#mail(account, email, 'email_change', challenge, redirectTo),
      ]);
    else await this.#takeNewEmail(account);
    return account;
  }

  /** Sends a recovery mail without revealing whether the address has an account. */
  async recover(email: string, challenge: Challenge | null, redirectTo?: string) {
    const account = this.#byEmail(readEmail(email));
    if (account) await this.#mail(account, account.email!, 'recovery', challenge, redirectTo);
  }

  async resend(email: string, challenge: Challenge | null, redirectTo?: string) {
    const account = this.#byEmail(readEmail(email));
    if (account && !account.confirmedAt) await this.#mail(account, email, 'signup', challenge, redirectTo);
  }

  /** Handles a link from a mail. Each link works once. */
  async openMailLink(token: string) {
    const link = this.#records.get<MailLink>(`mail-link/${token}`);
    // Removed before the checks, so an expired link is gone as well. The account is read after
    // this wait, to get its current state.
    await this.#records.remove(`mail-link/${token}`);
    const account = this.#records.get<Account>(`account/${link?.accountId}`);
    if (!link || !account || link.until < Date.now())
      throw new Refusal(403, 'otp_expired', 'Email link is invalid or has expired');
    // Opening a link of whatever purpose, even a recovery link, shows that the mail arrived, so
    // the address counts as confirmed.
    account.confirmedAt ??= new Date().toISOString();
    await (link.purpose === 'email_change' ? this.#takeNewEmail(account) : this.#keep(account));
    return { account, challenge: link.challenge, purpose: link.purpose };
  }

  async makeCode(accountId: string, challenge: Challenge) {
    const code = randomUUID();
    await this.#records.put(`code/${code}`, { accountId, challenge, until: Date.now() + CODE_MS });
    return code;
  }

  async takeCode(code: string, verifier: string) {
    const made = this.#records.get<{ accountId: string; challenge: Challenge; until: number }>(
      `code/${code}`,
    );
    if (!made || made.until < Date.now())
      throw new Refusal(404, 'flow_state_not_found', 'invalid flow state, no valid flow state found');
    if (!isVerifier(verifier, made.challenge.value, made.challenge.method))
      throw new Refusal(
        400,
        'bad_code_verifier',
        'code challenge does not match previously saved code verifier',
      );
    // Spent only after the verifier matched: a wrong verifier leaves the code usable until it
    // expires.
    await this.#records.remove(`code/${code}`);
    return made.accountId;
  }

  /** Deletes the account and all of its data. */
  async remove(accountId: string) {
    const account = this.#records.get<Account>(`account/${accountId}`);
    if (!account) return;
    // A guest without an address yields email/null here, which is never a real index key, because
    // an address must contain an @.
    const keys = [`account/${account.id}`, `email/${account.email}`];
    const identities = this.#records
      .keysFrom('identity/')
      .filter((key) => this.#records.get(key) === account.id);
    const own = this.#records.keysFrom(`user/${account.id}/`);
    await Promise.all([...keys, ...identities, ...own].map((key) => this.#records.remove(key)));
  }

  /**
   * Times in a token are whole seconds: at 10,500 ms with seconds = 3600, exp is 10 + 3600 = 3610.
   * It overrides an exp among the claims.
   */
  sign(claims: object, seconds: number) {
    return signToken(this.#key, { ...claims, exp: Math.floor(Date.now() / 1000) + seconds });
  }

  read(token: string) {
    return readToken(this.#key, token);
  }

  async #mail(
    account: Account,
    to: string,
    purpose: MailPurpose,
    challenge: Challenge | null,
    redirectTo?: string,
  ) {
    const token = randomWord();
    await this.#records.put(`mail-link/${token}`, {
      accountId: account.id,
      purpose,
      challenge,
      until: Date.now() + MAIL_MS,
    });
    const query = new URLSearchParams({ token, type: purpose });
    if (redirectTo) query.set('redirect_to', redirectTo);
    await this.mails.send(to, SUBJECTS[purpose], `/auth/v1/verify?${query}`);
  }

  /**
   * Goes from the address to the id and from there to the account. The address must already be
   * trimmed and in lower case.
   */
  #byEmail(email: string) {
    return this.#records.get<Account>(`account/${this.#records.get<string>(`email/${email}`)}`);
  }

  #checkFree(email: string, account: Account) {
    const owner = this.#byEmail(email);
    if (owner && owner.id !== account.id)
      throw new Refusal(422, 'email_exists', 'A user with this email address has already been registered');
  }

  async #takeNewEmail(account: Account) {
    if (!account.newEmail) return;
    this.#checkFree(account.newEmail, account);
    // Kept for the removal below, which would otherwise hit the new address and delete the index
    // just written.
    const oldEmail = account.email;
    account.email = account.newEmail;
    account.newEmail = null;
    account.isGuest = false;
    account.confirmedAt = new Date().toISOString();
    if (!account.providers.includes('email')) account.providers.push('email');
    await Promise.all([this.#keep(account), oldEmail && this.#records.remove(`email/${oldEmail}`)]);
  }

  /** The records are written in one batch, so that both are saved or neither is. */
  async #keep(account: Account) {
    // Accounts without an address get no index. A changed address leaves its old index behind,
    // which #takeNewEmail removes.
    const index = account.email ? this.#records.put(`email/${account.email}`, account.id) : null;
    await Promise.all([this.#records.put(`account/${account.id}`, account), index]);
  }

  async #forgetOldCodes() {
    const keys = [...this.#records.keysFrom('code/'), ...this.#records.keysFrom('mail-link/')];
    const old = keys.filter((key) => this.#records.get<{ until: number }>(key)!.until < Date.now());
    await Promise.all(old.map((key) => this.#records.remove(key)));
  }

  /**
   * Signs a fresh access token, but the refresh token comes out the same each time while key and
   * turn stay unchanged. The session must exist in the account.
   */
  #describeSession(account: Account, sessionId: string) {
    const { key, turn } = account.sessions[sessionId]!;
    const claims = {
      sub: account.id,
      aud: 'authenticated',
      role: 'authenticated',
      session_id: sessionId,
      email: account.email ?? '',
      is_anonymous: account.isGuest,
    };
    return {
      access_token: this.sign(claims, this.options.tokenSeconds),
      token_type: 'bearer',
      expires_in: this.options.tokenSeconds,
      expires_at: Math.floor(Date.now() / 1000) + this.options.tokenSeconds,
      refresh_token: [account.id, sessionId, turn, mac(key, String(turn))].join('.'),
      user: describeUser(account),
    };
  }
}

const SUBJECTS: Record<MailPurpose, string> = {
  signup: 'Confirm your address',
  recovery: 'Choose a new password',
  email_change: 'Confirm your new address',
};

/**
 * The view of an account that clients get. Null values of newEmail and confirmedAt drop their
 * fields, and updated_at repeats the creation time because no other is stored.
 */
export function describeUser(account: Account) {
  return {
    id: account.id,
    aud: 'authenticated',
    role: 'authenticated',
    email: account.email ?? '',
    ...(account.newEmail && { new_email: account.newEmail }),
    ...(account.confirmedAt && { email_confirmed_at: account.confirmedAt }),
    is_anonymous: account.isGuest,
    created_at: account.createdAt,
    updated_at: account.createdAt,
    user_metadata: account.metadata,
    app_metadata: { provider: account.providers[0], providers: account.providers },
  };
}

function createAccount(values: Partial<Account>): Account {
  return {
    id: randomUUID(),
    email: null,
    password: null,
    createdAt: new Date().toISOString(),
    confirmedAt: null,
    newEmail: null,
    isGuest: false,
    metadata: {},
    providers: [],
    sessions: {},
    ...values,
  };
}

export function readEmail(text: string) {
  const email = text.trim().toLowerCase();
  // Slashes are refused, which also keeps them out of record keys, where they separate the parts.
  // The domain needs a dot, so a@b fails.
  if (email.length > 254 || !/^[^\s@/]+@[^\s@/]+\.[^\s@/]+$/.test(email))
    throw new Refusal(400, 'email_address_invalid', `Email address "${text}" is invalid`);
  return email;
}

function checkPassword(password: string) {
  if (password.length < SHORTEST_PASSWORD)
    throw new Refusal(422, 'weak_password', `Password should be at least ${SHORTEST_PASSWORD} characters.`);
}
