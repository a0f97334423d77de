import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { equipmentOptions } from "@/equipment/queries";
import { RestOfList } from "@/requests/RestOfList";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { ScrollWindow } from "@/ui/ScrollWindow";
import { Spinner } from "@/ui/Spinner";
import { inputStyle, spacing, useTheme } from "@/ui/theme";
import { machineSubtitle, machinesNamed, SEARCH_ABOVE, toggled } from "./machineChoice";

interface Props {
  /** The ids of the chosen machines. */
  value: readonly string[];
  onChange(ids: string[]): void;
  /** The operator, unless he is new. */
  userId?: string;
}

/** The machines that an operator works on. */
export function OperatorMachinesPicker({ value, onChange, userId }: Props) {
  const { colors, text, tone } = useTheme();
  const machines = useQuery(equipmentOptions(null));
  const [search, setSearch] = useState("");
  const { place, onFocus } = useSearchPlace();
  const all = machines.data?.items ?? [];
  const found = machinesNamed(all, search);
  const isWhole = all.length >= (machines.data?.total ?? 0);
  return (
    <>
      <Group>
        <Text role="heading" style={[text.label, styles.heading]}>
          Машины оператора · отмечено {value.length}
        </Text>
        <Text style={text.caption}>Оператор видит только их: сообщает о поломке и вносит моточасы</Text>
        {value.length === 0 && all.length > 0 && (
          <Text style={[text.secondary, tone.warn]}>
            Не отмечено ни одной — оператор увидит в приложении пустой экран
          </Text>
        )}
      </Group>
      {all.length > SEARCH_ABOVE && (
        <View ref={place}>
          <TextInput
            accessibilityLabel="Поиск машины"
            placeholder="Поиск: номер или модель"
            placeholderTextColor={colors.placeholder}
            autoCorrect={false}
            value={search}
            onChangeText={setSearch}
            onFocus={onFocus}
            style={inputStyle(colors)}
          />
        </View>
      )}
      <Loaded of={machines} wait={<Spinner />} failed="Список машин не загрузился — проверьте связь">
        {({ items }) =>
          items.length === 0 ? (
            <Text style={text.secondary}>Машин нет — добавьте их в новой заявке или в вебе</Text>
          ) : (
            <ScrollWindow>
              <Group gap="sm">
                {found.map((machine) => (
                  <OptionRow
                    key={machine.id}
                    title={`${machine.inventoryNumber} · ${machine.manufacturer} ${machine.model}`}
                    subtitle={machineSubtitle(machine, userId)}
                    many
                    selected={value.includes(machine.id)}
                    onPress={() => onChange(toggled(value, machine.id))}
                  />
                ))}
                {found.length === 0 && isWhole && <Text style={text.secondary}>Ничего не найдено</Text>}
                <RestOfList of={machines} />
              </Group>
            </ScrollWindow>
          )
        }
      </Loaded>
    </>
  );
}

const styles = StyleSheet.create({
  heading: { paddingTop: spacing.sm },
});
