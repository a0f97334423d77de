/*
 * Takes the engine hours, the condition and one photo for the receipt or return of a substitute
 * machine, and sends them as one event. The shared schema both judges the typed text and yields
 * the values to send. Text and photos belong to the caller; this form only edits them. Once the
 * event is through, the photo's temporary file is removed and the form closes.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { becomes } from "@/core/taken";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { type FleetSubstitutionEvent, fleetSubstitutionEventSchema } from "@/model/fleet/machineBodies";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore, Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { operatorSubstitutions } from "../queries";
import { showsEvent } from "./substitutionRules";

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

/**
 * Applies the schema's own rule for this one field, so the hint under the field follows the same
 * rule as the body that is sent.
 */
const isReading = (typed: string) => fleetSubstitutionEventSchema.shape.engineHours.safeParse(typed).success;

/** In what state the operator receives a substitute machine, or returns it. */
export function SubstitutionForm({ id, phase, save, form, photos, setPhotos, close }: Props) {
  // The picker is limited to one photo. An empty list leaves this undefined, which holds back the
  // body and adds "фото" to what is missing.
  const [photo] = photos;
  // safeParse does not throw: the result is undefined as long as one of the fields fails.
  const eventOf = (typed: Typed<"engineHours" | "condition">) =>
    fleetSubstitutionEventSchema.safeParse({ ...typed, phase }).data;
  const confirm = useChange({
    // The photo is split off because it goes as a file, while the remaining fields of the event go
    // as form values.
    send: async ({ photo, ...event }: FleetSubstitutionEvent & { photo: PickedPhoto }) => {
      const files = photoPart(photo, "condition.jpg");
      return api(at("operator", "substitutions", id, "events"), { form: await formOf(event, { files }) });
    },
    // A receipt shows when the row is still listed but its action is no longer RECEIVE. A return
    // also shows when the row is gone.
    taken: () => becomes(operatorSubstitutions(), (rows) => showsEvent(rows, id, phase)),
    refused: "here",
    done: () => {
      // Not awaited, so the form closes without waiting for the file's removal.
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
      lacks={({ engineHours, condition }) => [
        !isReading(engineHours) && "моточасы",
        tooShort(condition, 3, "состояние машины"),
        !photo && "фото",
      ]}
      change={confirm}
      save={save}
      cancel={close}
    >
      <FormField
        of={form}
        name="engineHours"
        label="Моточасы"
        keyboardType="number-pad"
        error={({ engineHours }) =>
          engineHours.trim() && !isReading(engineHours) ? "Моточасы — целым числом, без пробелов" : undefined
        }
      />
      <FormField of={form} name="condition" label="Состояние машины" multiline maxLength={500} />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото состояния" />
    </Form>
  );
}
