export function missingTools(systems?: ("linux" | "windows")[]): string[];
