/*
 * Puts the claim's number and the step's heading above the fields that a step passes as children.
 * The remaining form props go through unchanged, and `leave` becomes the way back.
 */
import { Text } from "react-native";
import type { FormProps } from "@/ui/Form";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { useTheme } from "@/ui/theme";
import type { StepProps } from "./useClaimStep";

/** The form of a claim's step, which fills the screen. */
export function StepForm<Values, Body>({
  step: { claim, heading, leave },
  children,
  ...form
}: FormProps<Values, Body> & { step: StepProps }) {
  const { text } = useTheme();
  return (
    <FormScreen {...form} back={leave}>
      <Group>
        <Text style={text.mono}>{claim.number}</Text>
        <Text style={text.heading}>{heading}</Text>
      </Group>
      {children}
    </FormScreen>
  );
}
