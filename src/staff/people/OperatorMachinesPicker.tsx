/*
 * Lets an administrator tick the machines of an operator, with a search once there are more than a
 * few. The choice itself belongs to the parent: it comes in as `value` and each tap goes out
 * through `toggle`. The search text is kept here and passed down to the rows, which filter and
 * draw at a lower priority so that typing and tapping stay quick on a long list.
 */
import { useQuery } from "@tanstack/react-query";
import { type ReactNode, useDeferredValue, useLayoutEffect, useRef, useState } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { equipmentOptions } from "@/equipment/queries";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { RestOfList } from "@/ui/RestOfList";
import { ScrollWindow } from "@/ui/ScrollWindow";
import { Spinner } from "@/ui/Spinner";
import { inputStyle, spacing, useTheme } from "@/ui/theme";
import { machineSubtitle, machinesNamed, SEARCH_ABOVE } from "./machineChoice";

interface Props {
  /** The ids of the chosen machines. */
  value: readonly string[];
  /** A tap on a machine. */
  toggle(id: string): void;
  /** The operator, unless he is new. */
  userId?: string;
}

/** The machines that an operator works on. */
export function OperatorMachinesPicker({ value, toggle, userId }: Props) {
  const { colors, text, tone } = useTheme();
  const machines = useQuery(equipmentOptions(null));
  const [search, setSearch] = useState("");
  const { place, onFocus } = useSearchPlace();
  const all = machines.data?.items ?? [];
  // Tells whether all the machines have been loaded. With 50 of 120 it is false, and an empty
  // search result then does not claim that nothing was found, as the machine may be among the
  // other 70.
  const isWhole = all.length >= (machines.data?.total ?? 0);
  // The search field needs more than `SEARCH_ABOVE` machines: with 8 it is absent, with 9 it
  // appears. The warning about an empty choice waits for at least one loaded machine, so it does
  // not show during loading.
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
            <Rows
              items={items}
              search={search}
              value={value}
              userId={userId}
              none={isWhole && <Text style={text.secondary}>Ничего не найдено</Text>}
              end={<RestOfList of={machines} />}
              onPress={toggle}
            />
          )
        }
      </Loaded>
    </>
  );
}

/**
 * `value` and `userId` keep the meaning they have in the picker's own props.
 */
interface RowsProps extends Pick<Props, "value" | "userId"> {
  items: readonly Equipment[];
  search: string;
  /** Stands there when no machine is found. */
  none: ReactNode;
  /**
   * Stands below the rows whatever the search has found, so the rest of the list stays within
   * reach when nothing matches.
   */
  end: ReactNode;
  onPress(id: string): void;
}

/** A fleet has hundreds: they follow what is typed, and none of them holds up a letter or a tap. */
function Rows({ items, search, value, userId, none, end, onPress }: RowsProps) {
  // The first drawing takes the first 8 machines, and the full list follows in a deferred one.
  // Opening the picker therefore does not wait for hundreds of rows.
  const shown = useDeferredValue(items, items.slice(0, SEARCH_ABOVE));
  // The field shows each letter at once while the filter may lag behind with the former text. An
  // empty search matches every machine.
  const found = machinesNamed(shown, useDeferredValue(search));
  // It stays the same, so that a tap draws one row anew.
  const latest = useRef(onPress);
  // Runs after every commit, having no list of dependencies, and before the screen is painted. The
  // parent's handler closes over the ticks of its own drawing: an outdated one would build on old
  // ticks and lose those made since.
  useLayoutEffect(() => {
    latest.current = onPress;
  });
  // Reads the ref at the tap and not at drawing, so even a row that was not drawn again reaches
  // the newest handler.
  const press = (id: string) => latest.current(id);
  return (
    <ScrollWindow>
      <Group gap="sm">
        {found.map((machine) => (
          <Row
            key={machine.id}
            machine={machine}
            userId={userId}
            isChosen={value.includes(machine.id)}
            press={press}
          />
        ))}
        {found.length === 0 && none}
        {end}
      </Group>
    </ScrollWindow>
  );
}

interface RowProps {
  machine: Equipment;
  userId: string | undefined;
  /**
   * A plain boolean and not the whole list of ids: a tap changes it for the tapped machine, while
   * the other rows keep the value they had.
   */
  isChosen: boolean;
  press(id: string): void;
}

/**
 * `userId` goes on to the subtitle, which leaves this operator out of the names of those who also
 * drive the machine.
 */
function Row({ machine, userId, isChosen, press }: RowProps) {
  return (
    <OptionRow
      title={`${machine.inventoryNumber} · ${machine.manufacturer} ${machine.model}`}
      subtitle={machineSubtitle(machine, userId)}
      many
      selected={isChosen}
      onPress={() => press(machine.id)}
    />
  );
}

const styles = StyleSheet.create({
  heading: { paddingTop: spacing.sm },
});
