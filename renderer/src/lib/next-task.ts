/** Between two long pieces of work: the window draws and answers clicks first. */
export const nextTask = () => new Promise<void>((goOn) => setTimeout(goOn));
