/** Yields to the browser between two long computations, so that it can render and handle events. */
export const nextTask = () => new Promise<void>((goOn) => setTimeout(goOn));
