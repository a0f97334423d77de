import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { dots } from "@/model/text/texts";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { isNew } from "./intakeRules";
import { intakes } from "./queries";

const POLL_MS = 60_000;

/** Leads to the customers' messages and says how many wait for an answer. */
export function IntakesButton() {
  const { data: fresh = 0 } = useQuery({
    ...intakes(),
    refetchInterval: POLL_MS,
    select: (all) => all.filter(isNew).length,
  });
  const title = dots("Обращения", fresh > 0 && String(fresh));
  return <PrimaryButton secondary title={title} onPress={() => router.push("/intakes")} />;
}
