import { type FormEvent, useEffect, useRef, useState } from "react";
import type { CodeSent, PhoneFailure } from "./account-phone.ts";
import { NOT_A_NUMBER, normalisePhone } from "./phone-number.ts";

interface Steps {
  /** Answers nothing when no code was needed and the work is done. */
  send: (number: string) => Promise<CodeSent | PhoneFailure | undefined>;
  /** Answers what was wrong with the code, if anything. */
  check: (number: string, code: string) => Promise<PhoneFailure | undefined>;
  /** Whether the student has to type another one after this failure. */
  isCodeSpent: (failure: PhoneFailure) => boolean;
}

export type PhoneCode = ReturnType<typeof usePhoneCode>;

const CODE_LENGTH = 6;

/** A phone number that the student types, and then the code that is sent to it. */
export function usePhoneCode({ send, check, isCodeSpent }: Steps) {
  const [number, setNumber] = useState("");
  /** Until there is one, the number is asked for. */
  const [sentTo, setSentTo] = useState("");
  const [code, setCode] = useState("");
  const [devCode, setDevCode] = useState<string>();
  const [error, setError] = useState("");
  const [isBusy, setIsBusy] = useState(false);
  const [resendInS, setResendInS] = useState(0);
  // Known at once: the sixth digit and the Enter key must not send the same code twice.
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
      // A code is on its way already.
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
    /** Of the form that either of them stands in. */
    submit(submission: FormEvent) {
      submission.preventDefault();
      if (sentTo) return void confirm(code);
      const receiver = normalisePhone(number);
      if (receiver) void sendTo(receiver);
      else if (!isAtWork.current) setError(NOT_A_NUMBER);
    },
  };
}
