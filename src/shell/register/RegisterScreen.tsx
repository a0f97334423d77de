/*
 * Lets a new user choose how he works, fill in the form, create the company and sign in. The form
 * store holds the typed texts, and registerBody makes the request body of them. RegisterScreen
 * stops a body whose passwords differ; otherwise useRegistration sends it, signs in with the same
 * e-mail and password, and leads on to the tabs or to the login screen. It also remembers tries
 * that got no answer, so that a repeated press can end in a sign-in.
 */
import { useLocalSearchParams } from "expo-router";
import { useRef, useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, isTemporaryError } from "@/core/errors";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import type { RegisterOrganizationInput } from "@/model/account/accountBodies";
import { COMPANY_MODE_LABELS, COMPANY_MODES } from "@/model/company/companies";
import { LIMITS } from "@/model/server/limits";
import { phoneTimeZone } from "@/model/time/timeZones";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { startOver } from "@/ui/startOver";
import { useTheme } from "@/ui/theme";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { Consents } from "./Consents";
import {
  newRegistration,
  REGISTER_FIELDS,
  type RegisterForm,
  registerBody,
  registrationLacks,
  usualForm,
  wordsFor,
} from "./registerRules";

type RegisterStore = FormStore<keyof RegisterForm>;

/** Creates a company with its first user, and signs him in. */
export function RegisterScreen() {
  const { text } = useTheme();
  const params = useLocalSearchParams<{ mode?: string; from?: string }>();
  const form: RegisterStore = useForm(newRegistration(params.mode));
  // Empty until a row is pressed, unless the link named a known mode. The rest of the form stays
  // hidden until then.
  const mode = useRule(form, (typed) => typed.mode);
  const register = useRegistration();
  const [isChecked, setChecked] = useState(false);
  // registerBody does not compare the passwords, so a body may arrive here although they differ.
  // Such a press sends nothing, and isChecked makes the repeat field show why.
  const submit = (body: RegisterOrganizationInput) => {
    setChecked(true);
    if (differs(form.get())) register.clear();
    else register.run(body);
  };
  // After the registration the sign-in has led on, or an alert is about to.
  const change = { ...register, busy: register.busy || register.ok, run: submit };
  return (
    <FormScreen
      of={form}
      body={(typed) => registerBody(typed, { afterDemo: params.from === "demo", timeZone: phoneTimeZone() })}
      lacks={registrationLacks}
      change={change}
      save="Зарегистрироваться"
    >
      <Text role="heading" style={text.title}>
        Как вы работаете
      </Text>
      <Group gap="sm" role="radiogroup" aria-label="Как вы работаете">
        {COMPANY_MODES.map((option) => (
          <OptionRow
            key={option}
            title={COMPANY_MODE_LABELS[option].title}
            subtitle={COMPANY_MODE_LABELS[option].hint}
            selected={option === mode}
            onPress={() => form.fill({ mode: option, legalForm: usualForm(option) })}
          />
        ))}
      </Group>
      {!!mode && <Organization form={form} mode={mode} isChecked={isChecked} />}
    </FormScreen>
  );
}

const differs = ({ password, repeat }: RegisterForm) => password !== repeat;

/**
 * The memory of unsure tries lasts across renders but goes with the screen: after leaving and
 * coming back, a DUPLICATE is an ordinary refusal again.
 */
function useRegistration(): Change<RegisterOrganizationInput> {
  const { signIn } = useSession();
  /** By e-mail, the mode of the first try that may have succeeded although no answer came: a company keeps its mode. */
  const unsure = useRef(new Map<string, string>());
  return useChange({
    taken: "signsIn",
    // Resolving means that the company exists, even if the sign-in failed; rejecting keeps the
    // user at the form. The "failed" of a broken sign-in is therefore returned, not thrown.
    send: async (body: RegisterOrganizationInput) => {
      const { email, password, mode } = body;
      // Both outcomes become a value: null for success, the error for a failure. A later failure
      // of signIn can't be mistaken for a refusal of the registration this way.
      const refusal = await api(at("auth", "register"), { method: "POST", body }).then(
        () => null,
        (failure: Error) => failure,
      );
      // The company exists from here on: whatever goes wrong now must not lead back to the form.
      if (!refusal) return signIn(email, password).catch(() => "failed" as const);
      const isTaken = refusal instanceof ApiError && refusal.code === "DUPLICATE";
      // Say a try for FACTORY got no answer and the next one gets DUPLICATE: the company is
      // probably the user's own, so he is signed in. If the password does not fit, the DUPLICATE
      // is thrown after all and lands at the e-mail. With SOLO_ENGINEER on the second try the
      // modes differ, and no sign-in is tried.
      if (isTaken && unsure.current.get(email) === mode)
        return signIn(email, password).catch(() => Promise.reject(refusal));
      // Only the first unsure try is noted. A later one in another mode must not overwrite it,
      // since the first may already have made the company.
      if (isTemporaryError(refusal) && !unsure.current.has(email)) unsure.current.set(email, mode);
      // Whatever is wrong with the line, the user is told the same.
      throw refusal instanceof ApiError ? refusal : new Error("", { cause: refusal });
    },
    done: async (hindrance, { email }) => {
      // No hindrance means that the sign-in went through as well. Otherwise the company is there
      // but the user is not signed in, so he is told so and the login screen gets his e-mail.
      if (!hindrance) return startOver("/(tabs)");
      await tell("Организация создана", "Войдите с паролем — на почту придёт код для входа");
      startOver({ pathname: "/login", params: { email } });
    },
    refused: ["Не получилось", "Проверьте связь и повторите"],
    refusedAs: { DUPLICATE: ["email"] },
    fields: REGISTER_FIELDS,
  });
}

interface Props {
  form: RegisterStore;
  mode: string;
  /** Somebody has pressed the button: from then on the passwords have to be the same. */
  isChecked: boolean;
}

/**
 * Asks for the details of the company, in words that depend on the mode. Pressing a mode also
 * fills legalForm with its usual value, which keeps the choice among the forms offered here:
 * SELF_EMPLOYED is offered only to SOLO_ENGINEER, LEGAL only to the others.
 */
function Organization({ form, mode, isChecked }: Props) {
  const { text } = useTheme();
  const isLegal = useRule(form, ({ legalForm }) => legalForm === "LEGAL");
  const words = wordsFor(mode);
  return (
    <>
      <Text style={text.caption}>Режим выбирается один раз при регистрации</Text>
      <FormField of={form} name="organizationName" label={words.name} placeholder={words.example} />
      <FormChoice of={form} name="legalForm" label="Форма" options={words.forms} />
      <FormField
        of={form}
        name="inn"
        label="ИНН (можно позже)"
        placeholder={isLegal ? "10 цифр" : "12 цифр"}
        keyboardType="number-pad"
      />
      <FormField of={form} name="fullName" label={words.person} autoComplete="name" />
      <FormField
        of={form}
        name="email"
        label="Электронная почта — логин"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
      />
      <FormField
        of={form}
        name="phone"
        label="Телефон"
        placeholder="+7 900 000-00-00"
        keyboardType="phone-pad"
        autoComplete="tel"
      />
      <FormField
        of={form}
        name="password"
        label="Пароль"
        hint={`Не меньше ${LIMITS.MIN_PASSWORD_LENGTH} символов, буквы и цифры`}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
      />
      <FormField
        of={form}
        name="repeat"
        label="Пароль ещё раз"
        error={(typed) => (isChecked && differs(typed) ? "Пароли не совпадают" : undefined)}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
      />
      <Consents form={form} />
    </>
  );
}
