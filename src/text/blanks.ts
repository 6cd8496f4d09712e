/**
 * Replacing matches with " " collapses white space. Single blanks do not match, which keeps most names fast.
 */
export const BLANK_RUNS = /\s{2,}|[^\S ]/g;
