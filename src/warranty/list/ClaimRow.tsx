import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import { requestPath } from "@/model/requests/requestLinks";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { hasOverdueCompensation } from "@/model/warranty/claimRules";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Tap } from "@/ui/Tap";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { claimFulfilmentDraft } from "../claimTexts";
import { claimLines, claimState } from "./claimListRules";

interface Props {
  claim: ManufacturerClaim;
  /** In the list of units that come back. */
  ofReturns: boolean;
}

export function ClaimRow({ claim, ofReturns }: Props) {
  const { colors, text, tone } = useTheme();
  const painted = makePaint(colors);
  const { number, requestId, shipment } = claim;
  const state = claimState(claim, ofReturns);
  return (
    <View style={[styles.card, painted.card, state.isLate && painted.late]}>
      <Tap
        role="link"
        aria-label={`Рекламация ${number}`}
        onPress={() => router.push(requestPath(requestId, { approval: "CLAIM" }))}
        style={styles.lines}
      >
        <View style={styles.head}>
          <Text style={text.mono}>{number}</Text>
          <Text style={[text.caption, styles.state, tone[state.tone]]}>{state.text}</Text>
        </View>
        <Lines of={claimLines(claim, ofReturns)} />
      </Tap>
      {hasOverdueCompensation(claim) && (
        <PrimaryButton
          secondary
          title="Подготовить обращение"
          onPress={() =>
            shareText(claimFulfilmentDraft(claim)).catch(() => tell("Не удалось открыть отправку"))
          }
        />
      )}
      {shipment && (
        <Text style={text.caption}>
          {`деталь ${shipment.receivedAt ? "получена производителем" : "в пути"}`}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.md, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  lines: { gap: spacing.xs },
  head: { flexDirection: "row", alignItems: "baseline", gap: spacing.md },
  state: { flex: 1, textAlign: "right" },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
  late: { borderColor: colors.crit },
}));
