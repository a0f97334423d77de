import { useContext } from "react";
import { type Place, Scroller } from "@/ui/inSight";
import { PrimaryButton } from "@/ui/PrimaryButton";

interface Props {
  count: number;
  isOn: boolean;
  onChange(on: boolean): void;
  /** Where the requests begin. */
  list: Place;
}

/** Narrows the list to the assignments that nobody has opened, and leads there. */
export function UnseenButton({ count, isOn, onChange, list }: Props) {
  const { lift } = useContext(Scroller);
  return (
    <PrimaryButton
      secondary
      title={isOn ? "Показать все заявки" : `Не открыли назначение · ${count}`}
      onPress={() => {
        onChange(!isOn);
        if (!isOn) lift(list);
      }}
    />
  );
}
