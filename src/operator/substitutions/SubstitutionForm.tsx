import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { becomes } from "@/core/taken";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { type FleetSubstitutionEvent, fleetSubstitutionEventSchema } from "@/model/fleet/machineBodies";
import { numberError } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore, Typed } from "@/ui/formStore";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { operatorSubstitutions } from "../queries";

interface Props {
  /** The substitution's. */
  id: string;
  phase: FleetSubstitutionEvent["phase"];
  save: string;
  form: FormStore<"engineHours" | "condition">;
  photos: PickedPhoto[];
  setPhotos(photos: PickedPhoto[]): void;
  close(): void;
}

/** In what state the operator receives a substitute machine, or returns it. */
export function SubstitutionForm({ id, phase, save, form, photos, setPhotos, close }: Props) {
  const { text } = useTheme();
  const [photo] = photos;
  const eventOf = (typed: Typed<"engineHours" | "condition">) =>
    fleetSubstitutionEventSchema.safeParse({ ...typed, phase }).data;
  const isComplete = useRule(form, (typed) => !!eventOf(typed)) && !!photo;
  const confirm = useChange({
    send: async ({ photo, ...event }: FleetSubstitutionEvent & { photo: PickedPhoto }) => {
      const files = photoPart(photo, "condition.jpg");
      return api(at("operator", "substitutions", id, "events"), { form: await formOf(event, { files }) });
    },
    taken: () =>
      becomes(operatorSubstitutions(), (rows) => rows.find((row) => row.id === id)?.action !== phase),
    refused: "here",
    done: () => {
      void removeTemporary(photo?.uri);
      close();
    },
  });
  return (
    <Form
      of={form}
      body={(typed) => {
        const event = eventOf(typed);
        return event && photo && { ...event, photo };
      }}
      change={confirm}
      save={save}
      cancel={close}
    >
      <FormField
        of={form}
        name="engineHours"
        label="Моточасы"
        keyboardType="number-pad"
        error={({ engineHours }) => numberError(engineHours)}
      />
      <FormField of={form} name="condition" label="Состояние машины" multiline maxLength={500} />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото состояния" />
      {!isComplete && <Text style={text.secondary}>Заполните моточасы, состояние и фото</Text>}
    </Form>
  );
}
