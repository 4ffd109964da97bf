let isAllowed = true;

export const mayRenew = () => isAllowed;

/**
 * For pages that make way for another one with every link: new tokens would arrive when nobody is left to keep
 * them, and the old ones no longer work by then.
 */
export function neverRenew() {
  isAllowed = false;
}
