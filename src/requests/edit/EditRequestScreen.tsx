/*
 * Opens the request named in the route for editing, or says why that can't be done. The data is
 * looked at before the loading state, so a request that is already in the cache shows its form
 * without a spinner.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { requestDetail } from "../queries";
import { EditForm } from "./EditForm";

/** Corrects what a request says. */
export function EditRequestScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data: request, isLoading } = useQuery(requestDetail(id));
  // Checked on every render: if a refetch finds the request no longer editable, the form gives way
  // to the message and its typed texts go with it.
  if (request?.editable) return <EditForm request={request} />;
  if (request) return <Message text="Эту заявку изменить нельзя: она закрыта или отменена" />;
  // With no data, isLoading is true only while the first read is running. Once that has failed,
  // the message takes the spinner's place.
  return isLoading ? <Spinner /> : <Message text="Заявка недоступна" />;
}

function Message({ text: message }: { text: string }) {
  const { text } = useTheme();
  return (
    <View style={styles.message}>
      <Text role="alert" style={[text.body, styles.centred]}>
        {message}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  message: { flex: 1, justifyContent: "center", padding: spacing.xl },
  centred: { textAlign: "center" },
});
