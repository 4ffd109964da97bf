/** The page's own request function, taken before `authFetch` stands in its place. */
export const nativeFetch = window.fetch.bind(window);
