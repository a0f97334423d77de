import { View } from "react-native";
import { ErrorText } from "./ErrorText";
import { useFieldError } from "./fieldErrorsContext";
import { useSeen } from "./inSight";

/** The server's error for a control that has no place of its own for it. */
export function Refusal({ of: name }: { of: string }) {
  const refusal = useFieldError(name);
  const place = useSeen(refusal);
  if (!refusal) return null;
  return (
    <View ref={place}>
      <ErrorText text={refusal} />
    </View>
  );
}
