/*
 * Shows the two consents of the registration, each with links to its documents. A tick lives in
 * the form store as a text, like the typed fields, so Consent reads it from there, writes it back
 * on a press and shows a refusal under its row.
 */
import type { ReactNode } from "react";
import { Text } from "react-native";
import { webUrl } from "@/core/server";
import { openLink } from "@/device/links";
import { CheckRow } from "@/ui/CheckRow";
import type { FormStore } from "@/ui/formStore";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { type RegisterForm, TICKED } from "./registerRules";

type Props = { form: FormStore<keyof RegisterForm> };

/** What a new user agrees to. */
export function Consents({ form }: Props) {
  return (
    <>
      <Consent form={form} name="consent">
        <Text>
          Даю <Document path="/consent#register" title="согласие на обработку персональных данных" />
        </Text>
      </Consent>
      <Consent form={form} name="termsAccepted">
        <Text>
          Принимаю <Document path="/terms" title="пользовательское соглашение" /> и ознакомлен с{" "}
          <Document path="/privacy" title="политикой обработки персональных данных" />
        </Text>
      </Consent>
    </>
  );
}

interface ConsentProps extends Props {
  name: "consent" | "termsAccepted";
  children: ReactNode;
}

function Consent({ form, name, children }: ConsentProps) {
  // Only the exact text TICKED counts as a tick. Unticking writes "", the value that a new form
  // starts with.
  const isTicked = useRule(form, (typed) => typed[name] === TICKED);
  return (
    <>
      <CheckRow checked={isTicked} onToggle={() => form.fill({ [name]: isTicked ? "" : TICKED })}>
        {children}
      </CheckRow>
      <Refusal of={name} />
    </>
  );
}

/**
 * The path is appended to the server's web address as it stands, so it has to begin with a slash.
 * A link that fails to open is passed over silently.
 */
function Document({ path, title }: { path: string; title: string }) {
  const { tone } = useTheme();
  return (
    <Text
      role="link"
      style={[tone.blazeText, { textDecorationLine: "underline" }]}
      onPress={() => openLink(webUrl() + path).catch(() => {})}
    >
      {title}
    </Text>
  );
}
