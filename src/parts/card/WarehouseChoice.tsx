import { Text } from "react-native";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";
import type { ReceivingWarehouse } from "./useReceivingWarehouse";

/** The warehouse that the parts come into, or leave. */
export function WarehouseChoice({ title, place }: { title: string; place: ReceivingWarehouse }) {
  const { text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.secondary}>{title}</Text>
      {place.all.data?.map(({ id, name }) => (
        <OptionRow key={id} title={name} selected={id === place.id} onPress={() => place.choose(id)} />
      ))}
    </Group>
  );
}
