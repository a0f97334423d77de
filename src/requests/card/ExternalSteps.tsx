import { router } from "expo-router";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";

const STEPS = [
  { step: "ACCEPT", title: "Подрядчик принял" },
  { step: "ARRIVE", title: "Подрядчик на объекте" },
] as const;

/** The steps of a contractor outside the platform, which the dispatcher records for him. */
export function ExternalSteps({ request }: { request: RequestDetail }) {
  const { text } = useTheme();
  const { id, availableTransitions, externalAct, externalPrice } = request;
  const record = useChange({
    send: (step: (typeof STEPS)[number]["step"]) =>
      api(at("requests", id, "external-step"), { method: "POST", body: { step } }),
    refresh: [["requests"]],
  });
  return (
    <>
      {STEPS.filter(({ step }) => availableTransitions.includes(step)).map(({ step, title }) => (
        <PrimaryButton key={step} title={title} busy={record.busy} onPress={() => record.run(step)} />
      ))}
      <Group gap="sm">
        {availableTransitions.includes("COMPLETE") && (
          <PrimaryButton
            title="Работы сданы"
            onPress={() =>
              router.push({
                pathname: "/request/[id]/external-complete",
                params: { id, act: externalAct?.name ?? "" },
              })
            }
          />
        )}
        {externalPrice !== null && <Text style={text.caption}>{`По акту: ${formatRub(externalPrice)}`}</Text>}
      </Group>
    </>
  );
}
