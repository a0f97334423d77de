import { router } from "expo-router";
import { StyleSheet } from "react-native";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { type IncomingTab, incomingRow } from "./incomingListRules";

export function IncomingClaimRow({ claim, tab }: { claim: ManufacturerClaim; tab: IncomingTab }) {
  const painted = makePaint(useTheme().colors);
  const { lines, isLate } = incomingRow(claim, tab);
  return (
    <Tap
      role="link"
      onPress={() => router.push(`/incoming-claims/${claim.id}`)}
      style={[styles.card, isLate ? painted.late : painted.card]}
    >
      <Lines of={lines} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
  late: { borderColor: colors.crit, backgroundColor: colors.steel },
}));
