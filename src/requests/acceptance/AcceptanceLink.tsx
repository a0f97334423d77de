/*
 * A button to the acceptance screen whose title carries the number of requests completed by
 * engineers. The number is derived from the active requests query, and the title goes without it
 * while it is zero or not loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { dots } from "@/model/text/texts";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { activeRequests } from "../queries";

/** Leads from the home to the works that were handed in. */
export function AcceptanceLink() {
  const { createRequests } = abilitiesOf(useSession().user);
  const { data: count = 0 } = useQuery({
    ...activeRequests(createRequests),
    // Select shapes only what this component receives; the cached list stays whole.
    select: ({ items }) => items.filter(({ status }) => status === "COMPLETED_BY_ENGINEER").length,
  });
  return (
    <PrimaryButton
      secondary
      title={dots("Приёмка работ", count > 0 && String(count))}
      onPress={() => router.push("/acceptance")}
    />
  );
}
