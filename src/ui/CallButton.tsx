/*
 * Shows the number on a secondary button and passes `spoken` a text that also names who is called;
 * a link that fails to open is ignored silently.
 */
import { openLink } from "@/device/links";
import { telLink } from "@/model/text/phones";
import { PrimaryButton } from "./PrimaryButton";

interface Props {
  phone: string;
  /** Whom the button calls: "клиенту". */
  who: string;
}

export function CallButton({ phone, who }: Props) {
  return (
    <PrimaryButton
      secondary
      title={`Позвонить · ${phone}`}
      spoken={`Позвонить ${who}, ${phone}`}
      onPress={() => openLink(telLink(phone)).catch(() => {})}
    />
  );
}
