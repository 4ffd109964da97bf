/**
 * Makes objects and functions available as globals of the page, under the given names: `publish({ LearnModules })`. Call
 * it while a module loads, so that they are published once.
 */
export const publish = (globals: Record<string, unknown>) => void Object.assign(window, globals);
