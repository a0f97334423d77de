import type { ComponentProps } from "react";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { useFresh } from "@/ui/useFresh";
import { equipmentDetail } from "./card/cardQueries";
import { EquipmentForm } from "./EquipmentForm";

interface Props extends Omit<ComponentProps<typeof EquipmentForm>, "item"> {
  /** The machine's. */
  id: string;
}

/** Changes a machine. Its form sends every field, so it begins with what the server has now. */
export function SavedEquipmentForm({ id, ...form }: Props) {
  const machine = useFresh(equipmentDetail(id));
  return (
    <>
      <Loaded
        of={machine}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
      >
        {(item) => <EquipmentForm item={item} {...form} />}
      </Loaded>
      {!machine.data && <PrimaryButton secondary title="Отмена" onPress={form.onCancel} />}
    </>
  );
}
