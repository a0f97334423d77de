/*
 * Shows a folded warning with the number of staff on an old app version, and a button that leads
 * to the list of users. It needs both the staff list and the latest version, and draws nothing
 * when the count is zero.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { appVersionInfo } from "@/core/appVersion";
import { useCan } from "@/core/session";
import { plural } from "@/model/text/texts";
import { Banner } from "@/ui/Banner";
import { Fold } from "@/ui/Fold";
import { staffList } from "./peopleQueries";
import { outdatedStaff } from "./peopleRules";

/** Tells an administrator how many of the staff have an old version of the app. */
export function OutdatedStaffBanner() {
  // Without the permission neither query is sent.
  const enabled = useCan()("user:manage");
  const staff = useQuery({ ...staffList(), enabled });
  const latest = useQuery({ ...appVersionInfo(), enabled }).data?.latest?.version;
  // The permission is checked again here because a disabled query still returns what the cache
  // holds. While the staff list is loading, an empty one is counted.
  const count = enabled ? outdatedStaff(staff.data ?? [], latest) : 0;
  if (count === 0) return null;
  const who = plural(count, "сотрудник работает", "сотрудника работают", "сотрудников работают");
  return (
    <Fold title={`Старое приложение · ${count}`} testID="outdated-staff-banner">
      <Banner
        tone="warn"
        body={`${count} ${who} не на последней версии ${latest}. Попросите открыть КАЛВОР на связи — приложение само предложит обновиться.`}
        action="Пользователи"
        onPress={() => router.push("/staff")}
      />
    </Fold>
  );
}
