import { type Href, router } from "expo-router";
import { Pressable, StyleSheet, Text, View } from "react-native";
import type { Question } from "@/device/dialogType";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useLargeText } from "@/ui/useLargeText";
import { type MaintenancePlanRow, planLines } from "./planRules";

/** The machines to create requests for; a single one is asked about first. */
export interface CreateInput {
  ids: readonly string[];
  question?: Question;
}

interface Props {
  row: MaintenancePlanRow;
  mayCreate: boolean;
  isSelected: boolean;
  toggle(id: string): void;
  create: Change<CreateInput>;
}

export function PlanRow({ row, mayCreate, isSelected, toggle, create }: Props) {
  const { colors, text } = useTheme();
  const painted = makePaint(colors);
  const isLarge = useLargeText();
  const { equipment, site, openMaintenance, maintenance } = row;
  const isFree = mayCreate && !openMaintenance;
  const isSelectable = isFree && !!site;
  const newRequest: Href = { pathname: "/request/new", params: { maintenance: equipment.id } };

  let press: (() => void) | undefined;
  if (openMaintenance) press = () => router.push(requestPath(openMaintenance.id));
  else if (isSelectable) press = () => toggle(equipment.id);
  else if (isFree) press = () => router.push(newRequest);

  const createOne = () => {
    if (!site) return router.push(newRequest);
    const question = { title: "Создать заявку на ТО?", text: equipment.inventoryNumber, yes: "Создать" };
    create.run({ ids: [equipment.id], question });
  };

  return (
    <Group gap="sm">
      <Pressable
        role={isSelectable ? "checkbox" : "button"}
        aria-checked={isSelectable ? isSelected : undefined}
        aria-disabled={!press}
        disabled={!press}
        onPress={press}
        style={({ pressed }) => [
          styles.card,
          pressed ? painted.pressed : painted.card,
          isSelected && painted.selected,
        ]}
      >
        <View style={!isLarge && styles.head}>
          <Text style={[text.body, !isLarge && styles.name]}>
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
    </Group>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.xs, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  head: { flexDirection: "row", gap: spacing.sm },
  name: { flex: 1 },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
  pressed: { borderColor: colors.iron, backgroundColor: colors.iron },
  selected: { borderColor: colors.blaze },
}));
