/** Something that must not be so, and how it is told when it is. */
export type Rule = [isFault: boolean, fault: string];

export const told = (rules: Rule[]) => rules.filter(([isFault]) => isFault).map(([, fault]) => fault);

/** The names that stand there more than once. */
export const repeated = (names: string[]) => names.filter((name, place) => names.indexOf(name) < place);

export const onlyOnce = (names: string[]) =>
  repeated(names).map((name): Rule => [true, `${name} is there twice`]);
