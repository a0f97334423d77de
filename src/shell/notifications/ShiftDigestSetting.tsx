/*
 * Lets the user type the hour of the shift digest and hands it to the caller to save. The text is
 * parsed by one rule both for the error and for the button, so a wrong hour cannot be submitted.
 */
import { Text } from "react-native";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { digestHourLabel, digestHourOf } from "./digestHour";

interface Props {
  /** The hour that holds now; null while there is no digest. */
  saved: number | null;
  busy: boolean;
  save(hour: number | null): void;
}

export function ShiftDigestSetting({ saved, busy, save }: Props) {
  const { text } = useTheme();
  // An absent digest is an empty field, which is also how it is turned off.
  const form = useForm({ hour: saved === null ? "" : String(saved) });
  // Gives undefined for a wrong hour, null for no digest. Since numbers are compared, typing "05"
  // over a saved 5 leaves the button disabled.
  const entered = useRule(form, ({ hour }) => digestHourOf(hour));
  return (
    <>
      <Text style={text.body}>Сводка за смену · {saved === null ? "выключена" : digestHourLabel(saved)}</Text>
      <FormField
        of={form}
        name="hour"
        label="Час по времени организации"
        hint="0–23. Пустое поле выключает сводку. Срочные уведомления приходят сразу."
        error={({ hour }) => (digestHourOf(hour) === undefined ? "Час — от 0 до 23" : undefined)}
        keyboardType="number-pad"
        maxLength={2}
      />
      <PrimaryButton
        secondary
        title="Сохранить час сводки"
        busy={busy}
        disabled={entered === undefined || entered === saved}
        onPress={() => entered !== undefined && save(entered)}
      />
    </>
  );
}
