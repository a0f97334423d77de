/*
 * Opens the feedback screen with the request already filled in. The id and a readable place travel
 * as route params, so the reporter need not describe where he was.
 */
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { evenLines } from "@/device/evenLines";
import { STATUS_META } from "@/model/requests/requestCodes";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import type { CardView } from "./cardView";

/** The way to tell the platform of a problem with the request on the screen. */
export function ProblemLink({ request: { id, number, status } }: CardView) {
  const { text } = useTheme();
  // Joins number and status label, so request 12 starts as "Заявка 12, ". It records the status
  // shown at the time of the tap.
  const place = `Заявка ${number}, ${STATUS_META[status].label}`;
  return (
    <Tap
      role="link"
      onPress={() => router.push({ pathname: "/feedback", params: { requestId: id, place } })}
      style={styles.link}
    >
      <Text {...evenLines([text.secondary, styles.text])}>Сообщить о проблеме с этой заявкой</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  link: { minHeight: TAP_SIZE, justifyContent: "center", alignSelf: "center" },
  text: { textAlign: "center", textDecorationLine: "underline" },
});
