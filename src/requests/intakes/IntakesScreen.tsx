/*
 * Shows all messages in one list: the new ones, a toggle row, and the handled ones while they are
 * unfolded. The toggle travels among the intakes as a plain string, and both the key and the
 * renderer tell the rows apart by that type.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text } from "react-native";
import { ErrorText } from "@/ui/ErrorText";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { IntakeCard } from "./IntakeCard";
import { isNew } from "./intakeRules";
import { intakes } from "./queries";

/** What customers have reported through the company's public form: the new messages first. */
export function IntakesScreen() {
  const { text } = useTheme();
  const all = useQuery(intakes());
  const [showsHandled, setShowsHandled] = useState(false);
  // Within each part the order of the data is kept. Until data arrives both parts are empty, so
  // there is no toggle either.
  const fresh = all.data?.filter(isNew) ?? [];
  const handled = all.data?.filter((intake) => !isNew(intake)) ?? [];
  // With 2 new and 5 handled messages the folded list has 3 rows, the last reading «Разобранные ·
  // 5»; unfolded it has 8.
  const toggle = showsHandled ? "Скрыть разобранные" : `Разобранные · ${handled.length}`;
  // A failed refresh leaves earlier data in place, so the error text can stand above a list that
  // is still usable. The note about no new messages waits for data, so it doesn't show during the
  // first load.
  return (
    <List
      data={[...fresh, ...(handled.length > 0 ? [toggle] : []), ...(showsHandled ? handled : [])]}
      keyExtractor={(row) => (typeof row === "string" ? "toggle" : row.id)}
      renderItem={({ item: row }) =>
        typeof row === "string" ? (
          <Lines of={[{ text: row, press: () => setShowsHandled(!showsHandled) }]} />
        ) : (
          <IntakeCard intake={row} />
        )
      }
      ListHeaderComponent={
        <>
          {all.isLoading && <Spinner />}
          {all.isError && <ErrorText text="Нет связи — список обновится, когда появится сеть." />}
          {all.data && fresh.length === 0 && (
            <Text style={text.secondary}>
              Новых обращений нет. Ссылку для заказчиков и QR-наклейки печатают в веб-кабинете.
            </Text>
          )}
        </>
      }
      contentContainerStyle={styles.list}
      refresh={[all]}
    />
  );
}

const styles = StyleSheet.create({ list: { padding: spacing.lg, gap: spacing.md } });
