/* Functions of their own, so that tests can follow these calls: their page can load no other one. */

export const reloadPage = () => location.reload();

/** Loads a page in the place of this one, which "Back" then passes over. */
export const replacePage = (path: string) => location.replace(path);
