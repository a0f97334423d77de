/*
 * Runs the sign-in as one form with two steps. The challenge state chooses the step: null shows
 * the password, anything else the code. Submit checks the input and runs the change that fits the
 * step, and a sign-in that answers with a challenge moves the form on to the code. The error text
 * is held by the caller, and the steps share one form store.
 */
import { useState } from "react";
import { messageOf } from "@/core/errors";
import { useSession } from "@/core/session";
import type { LoginChallenge } from "@/core/signIn";
import { ErrorText } from "@/ui/ErrorText";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { CodeStep } from "./CodeStep";
import { PasswordStep } from "./PasswordStep";

interface Props {
  email?: string;
  /** Shown where a refusal of the sign-in stands. */
  error: string;
  setError(text: string): void;
}

/** Signs a user in: by his password, and on a new phone with a code as well. */
export function SignInSteps({ email = "", error, setError }: Props) {
  const { signIn, verifyCode, resendCode } = useSession();
  // Holds the fields of both steps, so the email is still there when the user comes back from the
  // code.
  const form = useForm({ email, password: "", code: "" });
  const [challenge, setChallenge] = useState<(LoginChallenge & { notice?: string }) | null>(null);
  // Takes the fallback first and gives back the handler, so each change can name its own text for
  // failures that bring none.
  const showError = (fallback: string) => (failure: Error) => setError(messageOf(failure, fallback));

  // Goes to the code step, or back to the password with null. Password and code are emptied either
  // way, and only the email stays.
  const openChallenge = (next: LoginChallenge | null) => {
    setChallenge(next);
    form.fill({ password: "", code: "" });
  };
  const enter = useChange({
    send: (typed: Credentials) => signIn(typed.email.trim(), typed.password),
    taken: "signsIn",
    // An answer without a challenge leaves the step as it is: no code is needed then.
    done: (next) => next && openChallenge(next),
    refused: showError("Не удалось войти"),
  });
  const confirm = useChange({
    send: ({ id, code }: { id: string; code: string }) => verifyCode(id, code),
    taken: "signsIn",
    refused: showError("Не удалось войти"),
  });
  const resend = useChange({
    send: ({ id }: LoginChallenge) => resendCode(id),
    taken: "repeatable",
    // He may have gone back to his password by now, or have typed the new code already.
    done: (next, { id, email: to }) =>
      setChallenge((shown) =>
        shown?.id === id ? { ...next, notice: `Новый код отправлен на ${to}` } : shown,
      ),
    refused: showError("Не удалось отправить код"),
  });

  const submit = () => {
    const { code, ...typed } = form.get();
    // Ends as a message or as false. A code of "12345" gives the message about 6 digits, "123456"
    // gives false. The email counts without its outer spaces, the password exactly as typed.
    const missing = challenge
      ? !/^\d{6}$/.test(code) && "Код — 6 цифр из письма"
      : !(typed.email.trim() && typed.password) && "Введите почту и пароль";
    // False becomes an empty text here, so a valid submit also clears the refusal of the attempt
    // before.
    setError(missing || "");
    if (missing) return;
    if (challenge) confirm.run({ id: challenge.id, code });
    else enter.run(typed);
  };

  return (
    <>
      {challenge ? (
        <CodeStep
          form={form}
          email={challenge.email}
          notice={error ? "" : (challenge.notice ?? "")}
          onSubmit={submit}
          onResend={() => {
            setError("");
            // Takes away the notice of an earlier resend, so that the next one to appear belongs
            // to this request. The run below still gets the challenge of this draw, whose id the
            // answer is compared with.
            setChallenge({ ...challenge, notice: "" });
            form.fill({ code: "" });
            resend.run(challenge);
          }}
          onBack={() => {
            setError("");
            openChallenge(null);
          }}
        />
      ) : (
        <PasswordStep form={form} onSubmit={submit} />
      )}
      {!!error && <ErrorText text={error} />}
      <PrimaryButton
        title={challenge ? "Подтвердить вход" : "Войти"}
        busy={enter.busy || confirm.busy}
        testID="login-submit"
        onPress={submit}
      />
    </>
  );
}

type Credentials = Record<"email" | "password", string>;
