/*
 * Renders a button that dials a number, keeping only digits and plus signs for the link: "8 (800)
 * 555" becomes "tel:8800555".
 */
import { openLink } from "@/device/links";
import { PrimaryButton } from "@/ui/PrimaryButton";

interface Props {
  phone: string;
  /** Whom the button calls: "клиенту". */
  who: string;
}

/**
 * A rejected openLink is swallowed here.
 */
export function CallButton({ phone, who }: Props) {
  return (
    <PrimaryButton
      secondary
      title={`Позвонить · ${phone}`}
      spoken={`Позвонить ${who}, ${phone}`}
      onPress={() => openLink(`tel:${phone.replace(/[^\d+]/g, "")}`).catch(() => {})}
    />
  );
}
