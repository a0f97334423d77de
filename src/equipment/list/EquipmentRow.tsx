import { Pressable, StyleSheet, Text } from "react-native";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { Lines } from "@/ui/Lines";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { machineLines } from "./listRules";

interface Props {
  machine: Equipment;
  isFleet: boolean;
  now: Date;
  open(id: string): void;
}

export function EquipmentRow({ machine, isFleet, now, open }: Props) {
  const { colors, text } = useTheme();
  const painted = makePaint(colors);
  return (
    <Pressable
      role="button"
      aria-label={`Машина ${machine.inventoryNumber}`}
      onPress={() => open(machine.id)}
      style={({ pressed }) => [styles.row, pressed ? painted.pressed : painted.row]}
    >
      <Text style={text.body}>{`${machine.manufacturer} ${machine.model}`}</Text>
      <Lines of={machineLines(machine, isFleet, now)} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    gap: spacing.xs,
    padding: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});

const makePaint = themed((colors) => ({
  row: { borderColor: colors.iron, backgroundColor: colors.steel },
  pressed: { borderColor: colors.iron, backgroundColor: colors.iron },
}));
