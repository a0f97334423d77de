/*
 * Lets the engineer pick standard works for the machine and lists those already picked with their
 * standard hours. A pick goes through withWork, which works out the new form content from the
 * current one, and the result is written to the store. The list is read back from the store, so
 * this component holds no state.
 */
import { StyleSheet, Text, View } from "react-native";
import { withComma } from "@/model/text/decimals";
import { WorkTypePicker } from "@/stock/WorkTypePicker";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { spacing, useTheme } from "@/ui/theme";
import { type ReportStore, usePickedWorks } from "./reportFields";
import { withWork } from "./typedReport";

interface Props {
  form: ReportStore;
  /** Maker and model. */
  machine: string;
}

/** The company's standard works that were done: each adds its hours and its line to the report. */
export function StandardWorks({ form, machine }: Props) {
  const { text } = useTheme();
  const works = usePickedWorks(form);
  // Filters the works as they are in the store when pressed, so works picked after the last render
  // are not lost.
  const remove = (id: string) =>
    form.fill({ pickedWorks: form.get().pickedWorks.filter((work) => work.id !== id) });
  return (
    <>
      <InPlace title="Типовая работа — нормо-часы">
        {(close) => (
          <WorkTypePicker
            machine={machine}
            onPick={(work) => {
              // The pick is written before the picker closes, and withWork gets the latest form,
              // so text typed earlier is taken into account.
              form.fill(withWork(form.get(), work));
              close();
            }}
            onClose={close}
          />
        )}
      </InPlace>
      <Group>
        {works.map(({ id, name, hours }) => (
          <View key={id} style={styles.work}>
            <Text style={[text.body, styles.name]}>{`${name} · норматив ${withComma(hours)} ч`}</Text>
            <Lines of={[{ text: "Убрать", tone: "crit", press: () => remove(id) }]} />
          </View>
        ))}
      </Group>
    </>
  );
}

const styles = StyleSheet.create({
  work: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  name: { flex: 1 },
});
