/* Wrappers that tests can spy on, as jsdom can't navigate. */

export const reloadPage = () => location.reload();

/** Replaces the current page in the history, so that "Back" skips it. */
export const replacePage = (path: string) => location.replace(path);
