import { useQuery } from "@tanstack/react-query";
import { Stack } from "expo-router";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import { engineerProfile } from "@/staff/credentials/credentialQueries";
import { AdminOnly } from "@/ui/AdminOnly";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import type { CompanyProfile } from "./contractorRules";
import { ProfileForm } from "./ProfileForm";

export const companyProfile = () => read<CompanyProfile>(["company", "profile"], at("company", "profile"));

/** The company's face towards customers. */
export function ContractorProfileScreen() {
  return (
    <AdminOnly permission="company:write" title="Профиль исполнителя">
      <ContractorProfile />
    </AdminOnly>
  );
}

function ContractorProfile() {
  const isSolo = useSession().user?.companyMode === "SOLO_ENGINEER";
  const company = useQuery(companyProfile());
  const engineer = useQuery({ ...engineerProfile(), enabled: isSolo });
  return (
    <Screen loading={{ isLoading: company.isLoading || engineer.isLoading }}>
      <Stack.Screen options={{ title: isSolo ? "Мой профиль" : "Профиль исполнителя" }} />
      <Loaded of={company} failed="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {(profile) => <ProfileForm company={profile} engineer={isSolo ? engineer.data : undefined} />}
      </Loaded>
    </Screen>
  );
}
