import { Text } from "react-native";
import { REQUEST_TYPE_LABELS, type RequestType } from "@/model/requests/requestCodes";
import { codes } from "@/model/text/codes";
import { Choice } from "@/ui/Choice";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import { WarrantyHint } from "./WarrantyHint";

const SHORT = codes({
  REPAIR: "Ремонт",
  WARRANTY: "Рекламация",
  MAINTENANCE: "ТО",
  BREAKDOWN: "Авария",
  DIAGNOSTICS: "Диагн.",
});

interface Props {
  type: RequestType;
  /** Of the machine that the work is for. */
  warrantyUntil: string | null | undefined;
  onChange(type: RequestType): void;
  /** The user took the offer to file a claim. */
  onClaim(): void;
}

/** What kind of work a request asks for. */
export function RequestTypeField({ type, warrantyUntil, onChange, onClaim }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Choice
        label="Вид работ"
        value={type}
        onChange={onChange}
        options={SHORT.choices.map((choice) => ({ ...choice, spoken: REQUEST_TYPE_LABELS[choice.value] }))}
      />
      <Group gap="sm">
        <WarrantyHint type={type} warrantyUntil={warrantyUntil} onSwitch={onClaim} />
        <Text style={text.caption}>{REQUEST_TYPE_LABELS[type]}</Text>
      </Group>
    </>
  );
}
