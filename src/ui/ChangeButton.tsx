import { PrimaryButton } from "./PrimaryButton";
import { type ChangeOptions, useChange } from "./useChange";

interface Props<Answer> extends ChangeOptions<void, Answer> {
  title: string;
  secondary?: boolean;
  disabled?: boolean;
  testID?: string;
}

/** A button with a change of its own, for a press that carries nothing typed. */
export function ChangeButton<Answer>({ title, secondary, disabled, testID, ...options }: Props<Answer>) {
  const change = useChange<void, Answer>(options);
  return (
    <PrimaryButton
      title={title}
      secondary={secondary}
      disabled={disabled}
      testID={testID}
      busy={change.busy}
      onPress={change.run}
    />
  );
}
