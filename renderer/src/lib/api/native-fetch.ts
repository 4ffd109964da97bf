/** The original `fetch`, saved before `authFetch` replaces it. */
export const nativeFetch = window.fetch.bind(window);
