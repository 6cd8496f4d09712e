import type * as Api from '#api/index.ts';
import { Failure } from '#platform/contract.ts';

type CallsAt<Template extends string> = Api.Calls[keyof Api.Calls & `${Api.Method} ${Template}`];
type IdsOf<Template extends string> = Template extends `${string}:${infer Id}/${infer Rest}`
  ? Id | IdsOf<Rest>
  : Template extends `${string}:${infer Id}`
    ? Id
    : never;
type ValuesOf<Known extends Api.Call> = Known extends { query: infer Query }
  ? { readonly [Name in keyof Query]: Query[Name] | (undefined extends Query[Name] ? null : never) }
  : object;

declare const TEMPLATE: unique symbol;
/** A path of the contract with its identifiers, and the values behind it. */
export type FilledPath<Template extends string> = string & { readonly [TEMPLATE]: Template };

/**
 * Fills in a path of the contract: `pathTo('/live/match/:id', { id, country })` gives
 * "/live/match/7?country=FR". Values that are missing or empty are left out.
 */
export function pathTo<Template extends Api.PathOf<keyof Api.Calls, Api.Method>>(
  template: Template,
  values: Readonly<Record<IdsOf<Template>, string | number>> & ValuesOf<CallsAt<Template>>,
) {
  const query = new URLSearchParams();
  const ids = new Map<string, string>();
  for (const [name, value] of Object.entries(values)) {
    if (template.split('/').includes(`:${name}`)) ids.set(name, String(value));
    else if (value !== undefined && value !== null && value !== '') query.set(name, String(value));
  }
  const path = template.replace(/:(\w+)/g, (_, name) => {
    const id = ids.get(name) ?? '';
    // Address parsers resolve "." and ".." even when they are percent-encoded.
    if (/^\.{0,2}$/.test(id)) throw new Failure('format', 'not a usable id');
    return encodeURIComponent(id);
  });
  return (query.size > 0 ? `${path}?${query}` : path) as FilledPath<Template>;
}
