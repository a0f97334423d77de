/*
 * Lists the credentials that belong to the company itself and offers to add a dealer's or a
 * service partner's one. A single query brings the credentials, and those tied to a user are left
 * out here. The rest go to CredentialRow, each with a question worded by the caller through
 * questionOf.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { CredentialRow } from "@/staff/credentials/CredentialRow";
import { companyCredentials } from "@/staff/credentials/credentialQueries";
import type { Credential } from "@/staff/credentials/credentialRecords";
import { addCredential } from "@/staff/credentials/OwnCredentials";
import { Entries } from "@/ui/Entries";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";

/** What makers have made the company: a dealer, a service partner. */
export function CompanyStatuses({ questionOf }: { questionOf(credential: Credential): string }) {
  const { text } = useTheme();
  const credentials = useQuery(companyCredentials());
  return (
    <Section title="Статусы у производителей">
      <Text style={text.caption}>
        Официальный дилер или сервисный партнёр марки. Фото документа проверит производитель или КАЛВОР —
        заказчики увидят «✓» в откликах и каталоге.
      </Text>
      <Loaded of={credentials} failed="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {(all) => {
          // A null userId marks a credential of the company rather than of a person. Emptiness is
          // judged after this filter: with three credentials of engineers and none of the company,
          // the list is not empty, yet "Пока нет" is shown.
          const statuses = all.filter(({ userId }) => userId === null);
          if (statuses.length === 0) return <Text style={text.secondary}>Пока нет</Text>;
          return (
            <Entries of={statuses}>
              {(credential) => <CredentialRow credential={credential} question={questionOf(credential)} />}
            </Entries>
          );
        }}
      </Loaded>
      <PrimaryButton secondary title="Добавить статус: дилер" onPress={() => addCredential("DEALER")} />
      <PrimaryButton
        secondary
        title="Добавить статус: сервисный партнёр"
        onPress={() => addCredential("SERVICE_PARTNER")}
      />
    </Section>
  );
}
