/** Caches the result for each argument object, which must not change. */
export function memoize<Given extends object, Result>(work: (given: Given) => Result) {
  const results = new WeakMap<Given, { result: Result }>();
  return (given: Given) => {
    const known = results.get(given) ?? { result: work(given) };
    results.set(given, known);
    return known.result;
  };
}
