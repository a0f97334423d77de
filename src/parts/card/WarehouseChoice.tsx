/*
 * Lists the loaded warehouses under a given title and marks the chosen one; the choice itself
 * lives in `place`, and the list is empty until the warehouses have loaded.
 */
import { Text } from "react-native";
import { Group } from "@/ui/Group";
import { OptionRows } from "@/ui/OptionRows";
import { useTheme } from "@/ui/theme";
import type { ReceivingWarehouse } from "./useReceivingWarehouse";

/** The warehouse that the parts come into, or leave. */
export function WarehouseChoice({ title, place }: { title: string; place: ReceivingWarehouse }) {
  const { text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.secondary}>{title}</Text>
      <OptionRows
        items={place.all.data ?? []}
        row={({ name }) => ({ title: name })}
        chosenId={place.id}
        onPress={({ id }) => place.choose(id)}
      />
    </Group>
  );
}
