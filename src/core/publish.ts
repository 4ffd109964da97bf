/**
 * Makes objects available as globals of the page, under their own names: `publish({ LearnModules })`. Only the module
 * that defines an object publishes it, so that this happens once, on the pages that use the object.
 */
export const publish = (globals: Record<string, unknown>) => void Object.assign(window, globals);
