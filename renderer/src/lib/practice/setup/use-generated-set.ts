import { useMutation } from "@tanstack/react-query";
import { generatedTests } from "#common/api/generated-tests.ts";
import { call } from "~/lib/api/call.ts";
import { ApiError } from "~/lib/api/client.ts";
import { counted } from "~/lib/words/counted.ts";
import { tell } from "../../tell.ts";
import type { SetRequest } from "./generated-test.ts";

/** Requests AI questions from the server. A new request replaces the previous set. */
export function useGeneratedSet() {
  const { mutate, data, variables, isPending } = useMutation({
    mutationFn: async ({ subject, ...request }: SetRequest & { subject: string }) => {
      const body = { subject, ...request, examBody: "jamb" } as const;
      return { subject, ...(await call(generatedTests.generate, { body })) };
    },
    onSuccess({ dropped }) {
      if (dropped > 0) {
        tell.plain(
          `${counted(dropped, "question")} ${dropped === 1 ? "was" : "were"} discarded as unusable.`,
        );
      }
    },
    onError: (error) =>
      tell.error(
        error instanceof ApiError ? error.message : "Couldn't generate questions. Please try again.",
      ),
  });
  return {
    generate: (subject: string, request: SetRequest) => mutate({ subject, ...request }),
    isGenerating: isPending,
    /** The current or last request. */
    asked: variables,
    set: isPending ? undefined : data,
  };
}

export type GeneratedSetState = ReturnType<typeof useGeneratedSet>;
