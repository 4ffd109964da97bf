/** Concurrent callers share one running call and its result. */
export function singleFlight<Outcome>(work: () => Promise<Outcome>) {
  let underWay: Promise<Outcome> | undefined;
  return () => {
    underWay ??= work().finally(() => {
      underWay = undefined;
    });
    return underWay;
  };
}
