import type { DateTime, Int, Maybe } from './contract.ts';

export interface User {
  id?: Maybe<string>;
  onboardingCompleted: boolean;
  stats: { playlistsCount: Int };
}
export interface Referral {
  /** As the partner writes it. */
  partnerCode?: Maybe<string>;
}
/** Numbers of builds, which grow with each. */
export interface AppBuilds {
  latestBuild: Int;
  minBuild?: Maybe<Int>;
}
export interface StoreLinks {
  appstore?: Maybe<string>;
  play?: Maybe<string>;
  landing?: Maybe<string>;
  /** What a Fire TV types into its Downloader. */
  downloaderCode?: Maybe<string>;
}

/** The account itself is that of the hosted authentication; these are the backend's own facts about it. */
export interface AccountCalls {
  'GET /auth/me': { data: { user: User } };
  /** Signed. Only 200 counts as done. */
  'DELETE /auth/account': object;
  'POST /auth/onboarding-complete': object;
  'POST /auth/onboarding-events': {
    body: {
      /** At most 20. */
      events: readonly {
        flow: 'mobile' | 'tv';
        step: string;
        action: string;
        detail?: Maybe<string>;
        durationMs?: Maybe<Int>;
        at: DateTime;
      }[];
    };
  };
  /** 400: there is no such partner. The first one that was given stays. */
  'POST /auth/referral': {
    body: { code: string; source: 'link' | 'signup' | 'onboarding' | 'settings' };
    data: Referral;
  };
  /** What the viewer did, for recommendations. At most 20, without a title with the TMDB id 0. */
  'POST /interactions/batch': {
    body: {
      events: readonly {
        tmdbId: Int;
        interactionType: string;
        mediaType: 'MOVIE' | 'SERIES';
        metadata?: object;
      }[];
    };
  };

  /** Without a token, like the next one. Any JSON with a member `status` says that the backend is up. */
  'GET /health': { response: { status: string } };
  /** A device with an older build than `minBuild` must be updated. */
  'GET /system/app-version': {
    data: {
      /** By android, androidtv, firetv, ios, macos, windows and linux. */
      platforms: Record<string, AppBuilds>;
      links: StoreLinks;
    };
  };
}

export interface TypedInput {
  text?: Maybe<string>;
  host?: Maybe<string>;
  username?: Maybe<string>;
  password?: Maybe<string>;
}

/** A phone signs a television in, or types for it. */
export interface TelevisionCalls {
  /** The television asks for a code, without a token, and shows `qrData`. `expiresIn` is in seconds. */
  'POST /tv/pair': { data: { code: string; qrData: string; expiresIn?: Maybe<Int> } };
  /**
   * 404: the code has expired. The tokens belong to a new session, because each refresh token serves once.
   */
  'GET /tv/pair/:code/status': {
    data: {
      /** Any other word means that the television has to wait. */
      status: 'validated' | 'expired' | 'waiting';
      accessToken?: Maybe<string>;
      refreshToken?: Maybe<string>;
      email?: Maybe<string>;
      remainingSeconds?: Maybe<Int>;
    };
  };
  /** Sent by the phone. 404: expired, 409: used already. */
  'POST /tv/pair/:code/validate': object;
  /** `url` is a page of the backend on which a phone can type. */
  'POST /tv/input': { body: object; data: { code: string; url: string }; status: 201 };
  /** 404: the code is gone. */
  'GET /tv/input/:code': {
    data: {
      status: 'ready' | 'waiting';
      input?: Maybe<TypedInput>;
    };
  };
}
