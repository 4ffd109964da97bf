/** Concurrent callers share one running call and its result. */
export function singleFlight<Options extends unknown[], Outcome>(
  work: (...options: Options) => Promise<Outcome>,
) {
  let underWay: Promise<Outcome> | undefined;
  return (...options: Options) => {
    underWay ??= work(...options).finally(() => {
      underWay = undefined;
    });
    return underWay;
  };
}
