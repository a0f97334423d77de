/*
 * Shows a client's machines from a query run by the parent, each row opening that machine's card.
 * The total joins the title once data has come, and may exceed the number of rows, as these are
 * only the items received.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { ErrorText } from "@/ui/ErrorText";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";

type Machines = UseQueryResult<{ items: Equipment[]; total: number }>;

export function ClientMachines({ of: { data, isLoading, isError } }: { of: Machines }) {
  const { text } = useTheme();
  // The error needs both a failure and no data, so a failed reload leaves the earlier rows in
  // place. The empty text waits for an answer: while `data` is undefined its comparison with 0 is
  // false.
  return (
    <Section ofCards title={dots("Техника", data && String(data.total))}>
      {isLoading && <Spinner />}
      {!data && isError && <ErrorText text="Не удалось загрузить. Проверьте связь" />}
      {data?.items.length === 0 && (
        <Text style={text.secondary}>Техники нет — заведите её в новой заявке</Text>
      )}
      <Group gap="sm">
        {data?.items.map(({ id, manufacturer, model, inventoryNumber, engineHours }) => (
          <OptionRow
            key={id}
            title={`${manufacturer} ${model}`}
            subtitle={dots(inventoryNumber, `${formatNumber(engineHours)} мото·ч`)}
            onPress={() => router.push({ pathname: "/equipment/[id]", params: { id } })}
          />
        ))}
      </Group>
    </Section>
  );
}
