import { StyleSheet, Text, View } from "react-native";
import { openLink } from "@/device/links";
import type { Client } from "@/model/company/clientBodies";
import { telLink } from "@/model/text/phones";
import { formatDate } from "@/model/time/dates";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, themed, useTheme } from "@/ui/theme";
import { openClient } from "./openClient";

export function ClientRow({ client: { id, name, kalvorJoinedAt, address, phone } }: { client: Client }) {
  const { colors, text, tone } = useTheme();
  return (
    <View style={[styles.card, makePaint(colors).card]}>
      <Tap aria-label={`Карточка клиента: ${name}`} onPress={() => openClient(id)} style={styles.words}>
        <Text style={text.body}>{name}</Text>
        {!!kalvorJoinedAt && (
          <Text style={[text.caption, tone.safe]}>{`В КАЛВОР с ${formatDate(kalvorJoinedAt)}`}</Text>
        )}
        {!!address && <Text style={text.secondary}>{address}</Text>}
      </Tap>
      {!!phone && (
        <View style={styles.call}>
          <PrimaryButton
            secondary
            title={`Позвонить · ${phone}`}
            spoken={`Позвонить: ${name}`}
            onPress={() => openLink(telLink(phone)).catch(() => {})}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radius.md },
  // Up to the edges of the card, all of which opens the client.
  words: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.xs, padding: spacing.md },
  call: { padding: spacing.md, paddingTop: 0 },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
}));
