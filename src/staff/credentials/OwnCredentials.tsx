/*
 * Lists an engineer's credentials under a title and offers to add an attestation or a permit. The
 * caller decides the wording of each row, while the row itself handles renewing and deleting. The
 * add buttons open the same form route as a renewal does, only with a kind and no id.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import type { CredentialKind } from "@/model/staff/credentials";
import { Entries } from "@/ui/Entries";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { CredentialRow } from "./CredentialRow";
import type { Credential } from "./credentialRecords";

interface Props {
  title: string;
  credentials: readonly Credential[];
  /** How the list names one, and what it says before deleting it. */
  titleOf(credential: Credential): string;
  /**
   * May be left out; the row then gets undefined and asks about the title instead.
   */
  questionOf?(credential: Credential): string;
}

/**
 * Passing neither `renewalOfId` nor `editId` is what makes the form add a new record.
 */
export const addCredential = (kind: CredentialKind) =>
  router.push({ pathname: "/engineer-credential", params: { kind } });

/** An engineer's attestations and permits. */
export function OwnCredentials({ title, credentials, titleOf, questionOf }: Props) {
  const { text } = useTheme();
  // An empty list is told by "Пока нет", and the add buttons stay in either case.
  return (
    <Section title={title}>
      <Group>
        <Text style={text.caption}>
          Аттестацию производителя проверяет завод-производитель или КАЛВОР по фото документа. Допуски не
          проверяются; за месяц до конца срока придёт напоминание.
        </Text>
        {credentials.length === 0 && <Text style={text.secondary}>Пока нет</Text>}
      </Group>
      <Entries of={credentials}>
        {(credential) => (
          <CredentialRow
            own
            credential={credential}
            title={titleOf(credential)}
            question={questionOf?.(credential)}
          />
        )}
      </Entries>
      <SideBySide buttons>
        <PrimaryButton secondary title="Добавить аттестацию" onPress={() => addCredential("OEM_CERTIFIED")} />
        <PrimaryButton secondary title="Добавить допуск" onPress={() => addCredential("PERMIT")} />
      </SideBySide>
    </Section>
  );
}
