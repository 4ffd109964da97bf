/** A condition that is a fault if true, with its message. */
export type Rule = [isFault: boolean, fault: string];

/** Returns the messages of all rules that found a fault. */
export const faultsFrom = (rules: Rule[]) => rules.filter(([isFault]) => isFault).map(([, fault]) => fault);

/** Returns the names that occur more than once. */
export const repeated = (names: string[]) => names.filter((name, place) => names.indexOf(name) < place);

export const onlyOnce = (names: string[]) =>
  repeated(names).map((name): Rule => [true, `${name} is there twice`]);
