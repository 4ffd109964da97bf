/** What went wrong, in words. Anything can be thrown, not only errors. */
export const messageOf = (failure: unknown) => (failure instanceof Error ? failure.message : String(failure));
