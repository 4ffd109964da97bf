import { type FormEvent, useEffect, useRef, useState } from "react";
import type { CodeSent, PhoneFailure } from "./account-phone.ts";
import { NOT_A_NUMBER, normalisePhone } from "./phone-number.ts";

interface Steps {
  /** Sends a code. Resolves to undefined if no code was needed and the step is complete. */
  send: (number: string) => Promise<CodeSent | PhoneFailure | undefined>;
  /** Checks the code. Resolves to the error, if any. */
  check: (number: string, code: string) => Promise<PhoneFailure | undefined>;
  /** True if the student needs a new code after this error. */
  isCodeSpent: (failure: PhoneFailure) => boolean;
}

export type PhoneCode = ReturnType<typeof usePhoneCode>;

const CODE_LENGTH = 6;

/** State of a form that asks for a phone number, then for the code sent to it. */
export function usePhoneCode({ send, check, isCodeSpent }: Steps) {
  const [number, setNumber] = useState("");
  /** Empty while the form asks for the number. */
  const [sentTo, setSentTo] = useState("");
  const [code, setCode] = useState("");
  const [devCode, setDevCode] = useState<string>();
  const [error, setError] = useState("");
  const [isBusy, setIsBusy] = useState(false);
  const [resendInS, setResendInS] = useState(0);
  // A ref, because it must change at once: the sixth digit and Enter would otherwise both submit the code.
  const isAtWork = useRef(false);
  const codeField = useRef<HTMLInputElement>(null);

  useEffect(() => {
    if (resendInS <= 0) return;
    const timer = setTimeout(() => setResendInS(resendInS - 1), 1000);
    return () => clearTimeout(timer);
  }, [resendInS]);

  async function working(work: () => Promise<void>) {
    if (isAtWork.current) return;
    isAtWork.current = true;
    setIsBusy(true);
    setError("");
    await work();
    isAtWork.current = false;
    setIsBusy(false);
  }

  const sendTo = (receiver: string) =>
    working(async () => {
      const answer = await send(receiver);
      if (!answer) return;
      if (answer.ok) {
        setCode("");
        setDevCode(answer.devCode);
        wait(receiver, answer.resendAfterSeconds);
        return;
      }
      // A code was sent shortly before.
      if (answer.code === "OTP_COOLDOWN" && answer.retryAfterSeconds)
        wait(receiver, answer.retryAfterSeconds);
      setError(answer.message);
    });

  function wait(receiver: string, seconds: number) {
    setSentTo(receiver);
    setResendInS(seconds);
    codeField.current?.focus();
  }

  const confirm = (typed: string) =>
    typed.length === CODE_LENGTH &&
    working(async () => {
      const failure = await check(sentTo, typed);
      if (!failure) return;
      setError(failure.message);
      if (isCodeSpent(failure)) setCode("");
      codeField.current?.focus();
    });

  return {
    number,
    sentTo,
    code,
    devCode,
    error,
    isBusy,
    resendInS,
    codeField,
    isCodeWhole: code.length === CODE_LENGTH,
    typeNumber(text: string) {
      setNumber(text);
      setError("");
    },
    typeCode(text: string) {
      const digits = text.replace(/\D/g, "").slice(0, CODE_LENGTH);
      setCode(digits);
      setError("");
      void confirm(digits);
    },
    changeNumber() {
      setSentTo("");
      setError("");
    },
    resend: () => sendTo(sentTo),
    /** Handles the form's submit event. */
    submit(submission: FormEvent) {
      submission.preventDefault();
      if (sentTo) return void confirm(code);
      const receiver = normalisePhone(number);
      if (receiver) void sendTo(receiver);
      else if (!isAtWork.current) setError(NOT_A_NUMBER);
    },
  };
}
