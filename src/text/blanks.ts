/** Replaced by " ", writes every run of white space as one blank; the single blanks of most names cost nothing. */
export const BLANK_RUNS = /\s{2,}|[^\S ]/g;
