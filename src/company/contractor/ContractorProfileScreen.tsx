/*
 * Lets those with company:write edit the contractor profile. The company's record is read for
 * everyone, the engineer's own one only where the company is a solo engineer, and both are handed
 * to ProfileForm.
 */
import { Stack } from "expo-router";
import { useSession } from "@/core/session";
import { engineerProfile } from "@/staff/credentials/credentialQueries";
import { AdminOnly } from "@/ui/AdminOnly";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { useFresh } from "@/ui/useFresh";
import { companyProfile } from "../queries";
import { ProfileForm } from "./ProfileForm";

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
  const company = useFresh(companyProfile());
  const engineer = useFresh({ ...engineerProfile(), enabled: isSolo });
  // The engineer's read counts as loading too, because ProfileForm settles at its first render
  // whether it has an engineer's part.
  return (
    <Screen loading={{ isLoading: company.isLoading || engineer.isLoading }}>
      <Stack.Screen options={{ title: isSolo ? "Мой профиль" : "Профиль исполнителя" }} />
      <Loaded of={company} failed="Не удалось загрузить. Проверьте связь" retry="Повторить">
        {(profile) => <ProfileForm company={profile} engineer={engineer.data} />}
      </Loaded>
    </Screen>
  );
}
