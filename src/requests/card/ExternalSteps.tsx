/*
 * Lets a dispatcher record what an outside contractor has done. Accepting and arriving are posted
 * straight from the card, while completion leads to a separate screen. The server's
 * availableTransitions decide which buttons appear, so this code holds no order of steps of its
 * own.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { requestDetail } from "../queries";
import { externalPriceText } from "./cardTexts";

/**
 * Pairs each step sent to the server with the status it should lead to: ACCEPT goes with
 * IN_PROGRESS, ARRIVE with ON_OBJECT. The two must stay in line with the server, as the second is
 * what the check below compares.
 */
const STEPS = [
  { step: "ACCEPT", leadsTo: "IN_PROGRESS", title: "Подрядчик принял" },
  { step: "ARRIVE", leadsTo: "ON_OBJECT", title: "Подрядчик на объекте" },
] as const;

/** The steps of a contractor outside the platform, which the dispatcher records for him. */
export function ExternalSteps({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { id, availableTransitions, externalAct } = request;
  const price = externalPriceText(request);
  const record = useChange({
    send: ({ step }: (typeof STEPS)[number]) =>
      api(at("requests", id, "external-step"), { method: "POST", body: { step } }),
    // A step counts as taken when the request's status equals its leadsTo, so ARRIVE is looked for
    // as ON_OBJECT.
    taken: ({ leadsTo }) => becomes(requestDetail(id), ({ status }) => status === leadsTo),
    refresh: [["requests"]],
  });
  // Both step buttons share one busy flag, since they run through the same change.
  return (
    <>
      {STEPS.filter(({ step }) => availableTransitions.includes(step)).map((step) => (
        <PrimaryButton
          key={step.step}
          title={step.title}
          busy={record.busy}
          onPress={() => record.run(step)}
        />
      ))}
      <Group gap="sm">
        {availableTransitions.includes("COMPLETE") && (
          <PrimaryButton
            title="Работы сданы"
            onPress={() =>
              router.push(requestScreenPath(id, "external-complete", { act: externalAct?.name ?? "" }))
            }
          />
        )}
        {price && <Text style={text.caption}>{price}</Text>}
      </Group>
    </>
  );
}
