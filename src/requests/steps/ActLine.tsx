import { Text } from "react-native";
import { evenLines } from "@/device/evenLines";
import { downloadAct } from "@/media/documents";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";

interface Props {
  /** The request's. */
  id: string;
  act: { number: string };
  hint: string;
}

/** Under a closed request: says that its act can be sent, and opens it for that. */
export function ActLine({ id, act, hint }: Props) {
  const { text, tone } = useTheme();
  const open = useChange({ send: () => downloadAct(id, act.number), taken: "onPhone" });
  return (
    <Tap style={{ minHeight: TAP_SIZE, justifyContent: "center" }} onPress={() => open.run()}>
      <Text maxFontSizeMultiplier={1.3} {...evenLines([text.body, tone.blazeText, { textAlign: "center" }])}>
        {open.busy ? "Загрузка…" : hint}
      </Text>
    </Tap>
  );
}
