/*
 * Shows a warning with a button when work on a machine could be filed as a warranty claim, and
 * nothing otherwise. The press only calls back; the type is changed by whoever renders it.
 */
import { Text, View } from "react-native";
import { offerWarrantyType } from "@/equipment/warranty";
import type { RequestType } from "@/model/requests/requestCodes";
import { formatDate } from "@/model/time/dates";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";

interface Props {
  type: RequestType;
  warrantyUntil: string | null | undefined;
  onSwitch(): void;
}

/** Offers to file work on a machine under warranty as a claim. */
export function WarrantyHint({ type, warrantyUntil, onSwitch }: Props) {
  const { colors, text } = useTheme();
  // A missing or empty date ends the check first, so the rule and formatDate below get a filled
  // string.
  if (!warrantyUntil || !offerWarrantyType(type, warrantyUntil, new Date())) return null;
  return (
    <View role="alert" style={{ gap: spacing.sm }}>
      <Text style={[text.body, { color: colors.warn }]}>
        {`Машина на гарантии до ${formatDate(warrantyUntil)} — оформить как рекламацию?`}
      </Text>
      <PrimaryButton secondary title="Оформить как рекламацию" onPress={onSwitch} />
    </View>
  );
}
