import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { ErrorText } from "./ErrorText";
import { Spinner } from "./Spinner";
import { spacing } from "./theme";

interface Props<T> {
  /** The list that holds the record. */
  of: { data: readonly T[] | undefined; isFetching: boolean };
  /** Without an id the form makes a new record. */
  id: string | undefined;
  children(record: T | null): ReactNode;
}

/**
 * Decides once whether a form changes a record or makes a new one: a record that the list does not hold yet must
 * never open a form that would create a second one.
 */
export function RecordToEdit<T extends { id: string }>({ of: { data, isFetching }, id, children }: Props<T>) {
  const [opened, open] = useState<T | null>(null);
  // As it is now: what the form's user has not touched follows it.
  const record = data?.find((known) => known.id === id) ?? opened;
  if (record !== opened) open(record);
  if (!id || record) return children(record);
  return isFetching ? (
    <Spinner />
  ) : (
    <View style={styles.failed}>
      <ErrorText text="Не удалось загрузить. Проверьте связь" />
    </View>
  );
}

const styles = StyleSheet.create({ failed: { padding: spacing.lg } });
