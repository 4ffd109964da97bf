/** Whoever asks while the work is under way gets that same run and its outcome. */
export function singleFlight<Outcome>(work: () => Promise<Outcome>) {
  let underWay: Promise<Outcome> | undefined;
  return () => {
    underWay ??= work().finally(() => {
      underWay = undefined;
    });
    return underWay;
  };
}
