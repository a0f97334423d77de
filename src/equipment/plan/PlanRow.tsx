import { type Href, router } from "expo-router";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { ask } from "@/device/dialogs";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { type MaintenancePlanRow, planLines } from "./planRules";

interface Props {
  row: MaintenancePlanRow;
  mayCreate: boolean;
  isSelected: boolean;
  toggle(id: string): void;
  create: Change<readonly string[]>;
}

export function PlanRow({ row, mayCreate, isSelected, toggle, create }: Props) {
  const { colors, text } = useTheme();
  const { equipment, site, openMaintenance, maintenance } = row;
  const isFree = mayCreate && !openMaintenance;
  const isSelectable = isFree && !!site;
  const newRequest: Href = { pathname: "/request/new", params: { maintenance: equipment.id } };

  let press: (() => void) | undefined;
  if (openMaintenance)
    press = () => router.push({ pathname: "/request/[id]", params: { id: openMaintenance.id } });
  else if (isSelectable) press = () => toggle(equipment.id);
  else if (isFree) press = () => router.push(newRequest);

  const createOne = async () => {
    if (!site) return router.push(newRequest);
    const question = { title: "Создать заявку на ТО?", text: equipment.inventoryNumber, yes: "Создать" };
    if (await ask(question)) create.run([equipment.id]);
  };

  return (
    <View style={styles.entry}>
      <Pressable
        role={isSelectable ? "checkbox" : "button"}
        aria-checked={isSelectable ? isSelected : undefined}
        aria-disabled={!press}
        disabled={!press}
        onPress={press}
        style={({ pressed }) => [
          styles.card,
          { backgroundColor: pressed ? colors.iron : colors.steel },
          { borderColor: isSelected ? colors.blaze : colors.iron },
        ]}
      >
        <View style={styles.head}>
          <Text style={[text.body, styles.name]}>
            {dots(equipment.inventoryNumber, `${equipment.manufacturer} ${equipment.model}`)}
          </Text>
          <Text style={text.mono}>{formatIsoDate(row.dueDate)}</Text>
        </View>
        <Lines
          of={[
            ...planLines(row),
            isSelectable && {
              text: isSelected ? "✓ выбрано" : "нажмите, чтобы выбрать",
              tone: isSelected ? "blazeText" : "smoke",
              kind: "caption",
            },
          ]}
        />
      </Pressable>
      {isFree && (
        <PrimaryButton
          secondary
          title={maintenance.state === "OK" ? "Создать заявку на ТО" : "Пора на ТО · создать заявку"}
          disabled={create.busy}
          onPress={createOne}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  entry: { marginTop: spacing.lg },
  card: { gap: spacing.xs, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  head: { flexDirection: "row", gap: spacing.sm },
  name: { flex: 1 },
});
