/*
 * Tells the user that the page does not exist, that the link is incomplete or out of date, and
 * that a newer version of the app may have it. The single button leads to the home tab, so a bad
 * link is never a dead end.
 */
import { StyleSheet, Text } from "react-native";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { toTab } from "@/ui/toTab";

/** Where an address leads that the app doesn't know. */
export function NotFoundScreen() {
  const { text } = useTheme();
  return (
    <Screen contentContainerStyle={styles.centred}>
      <Group>
        <Text role="heading" style={text.title}>
          Такой страницы нет
        </Text>
        <Text style={text.body}>
          Ссылка неполная или устарела. Возможно, страница есть в новой версии приложения.
        </Text>
      </Group>
      <PrimaryButton title="На главную" onPress={() => toTab("/(tabs)")} />
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { justifyContent: "center" } });
