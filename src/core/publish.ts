/**
 * Makes objects and functions available as globals of the page, under their own names: `publish({ LearnModules })`. Only
 * the module that defines them does this, so that they are published once.
 */
export const publish = (globals: Record<string, unknown>) => void Object.assign(window, globals);
