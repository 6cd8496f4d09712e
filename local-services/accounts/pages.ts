/*
 * Builds the HTML for the inbox and for the sign-in form of a simulated provider. Both hand a
 * title and their content to page, which wraps them in one document and style. Values go in
 * through Hono's html tag, which escapes plain text but leaves markup made by the same tag as it
 * is.
 */
import { html } from 'hono/html';
import type { Mail } from './mails.ts';

/** The few pages that the services show themselves, in a browser. */
export function page(title: string, content: ReturnType<typeof html>, language = 'en') {
  return html`<!doctype html>
    <html lang="${language}" dir="${language === 'ar' ? 'rtl' : 'ltr'}">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <title>${title}</title>
      <style>
        body { font: 16px/1.5 system-ui, sans-serif; max-width: 34rem; margin: 3rem auto; padding: 0 1rem; color: #e8e8ee; background: #12121a }
        a, button { color: #fff; background: #5b4be0; border: 0; border-radius: 8px; padding: .6rem 1rem; font: inherit; text-decoration: none; display: inline-block }
        input, textarea { display: block; width: 100%; box-sizing: border-box; margin: .2rem 0 1rem; padding: .6rem; font: inherit; border-radius: 8px; border: 1px solid #555; background: #1d1d28; color: inherit }
        article { border-top: 1px solid #333; padding: 1rem 0 }
        small { color: #9a9aaa; display: block }
        [role=alert] { color: #ff9d9d }
      </style>
      <h1>${title}</h1>
      ${content}
    </html>`;
}

/**
 * The links are paths without a host, so they lead to the host that shows this page.
 */
export function mailsPage(mails: Mail[]) {
  const list = mails.map(
    (mail) => html`<article>
      <strong>${mail.subject}</strong>
      <small>${mail.to}, ${new Date(mail.at).toLocaleString()}</small>
      <p><a href="${mail.link}">${mail.subject}</a></p>
    </article>`,
  );
  return page('Mails', html`${mails.length > 0 ? list : html`<p>No mail yet.</p>`}`);
}

/** Simulates the sign-in page of an external provider. */
export function consentPage(provider: string, failure: string | null) {
  // The form has no action, so it posts to the page's own address, and the query with the
  // challenge or redirect address survives the step. A null failure adds nothing to the page.
  return page(
    `Sign in with ${provider}`,
    html`<p>
        This stands in for the page of ${provider}: accounts made here exist on this machine only. A new
        address creates an account.
      </p>
      ${failure && html`<p role="alert">${failure}</p>`}
      <form method="post">
        <label>E-mail <input name="email" type="email" required autofocus /></label>
        <label>Password <input name="password" type="password" required minlength="6" /></label>
        <button>Continue</button>
      </form>`,
  );
}
