/** Throw this to send an error response in the backend's format. */
export class Refused extends Error {
  readonly status: 400 | 401 | 403 | 404 | 409 | 422 | 429 | 502 | 503;
  readonly more: {
    code?: string;
    errors?: string[];
    data?: object;
    /** In seconds. */
    retryAfter?: number;
    resetTimeUtc?: string;
  };

  constructor(status: Refused['status'], message: string, more: Refused['more'] = {}) {
    super(message);
    this.status = status;
    this.more = more;
  }
}
