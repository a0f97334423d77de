/*
 * Shows at which site a machine works and who drives it, and lets a user with the
 * "operator:assign" right mark the site by hand. The section only displays the location it is
 * given. The picker, opened in place, loads the active sites and sends the chosen one; after that
 * it closes and the equipment queries are refreshed, so no copy of the location is kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { activeSites } from "@/company/activeSites";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { holds } from "@/core/taken";
import { type EquipmentLocation, equipmentLocationNote } from "@/fleet/equipmentLocation";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { useChange } from "@/ui/useChange";
import { equipmentDetail } from "./cardQueries";

interface Props {
  equipmentId: string;
  /**
   * Null when no site is known. A source of "MANUAL" sets a mark made by hand apart from a site
   * known otherwise.
   */
  location: EquipmentLocation | null;
  operators: readonly { fullName: string }[];
}

/** The work site where the machine is, and who drives it there. */
export function EquipmentLocationSection({ equipmentId, location, operators }: Props) {
  const mayMark = useCan()("operator:assign");
  // Empty when nobody is assigned, which brings up the warning line instead.
  const names = operators.map(({ fullName }) => fullName).join(", ");
  return (
    <Section title="Где работает">
      <Lines
        of={[
          location?.site.name ?? "Объект не известен — смен с объектом нет",
          location && { text: equipmentLocationNote(location), kind: "caption" },
          names
            ? { text: `Машинист: ${names}`, kind: "caption" }
            : { text: "Машинист не закреплён", kind: "caption", tone: "warn" },
        ]}
      />
      {mayMark && (
        <InPlace title={location ? "Сменить объект" : "Указать объект"}>
          {(close) => <SitePicker equipmentId={equipmentId} location={location} close={close} />}
        </InPlace>
      )}
    </Section>
  );
}

interface PickerProps extends Pick<Props, "equipmentId" | "location"> {
  close(): void;
}

function SitePicker({ equipmentId, location, close }: PickerProps) {
  const sites = useQuery(activeSites());
  const mark = useChange({
    // An id sets the mark, null takes it off.
    send: (siteId: string | null) =>
      api(at("equipment", equipmentId, "location"), { method: "PUT", body: { siteId } }),
    taken: (siteId) =>
      holds(equipmentDetail(equipmentId), ({ location: now }) => {
        // Only a mark made by hand counts. When the machine is at site "a" by another source,
        // markedId is null: a request to mark "a" is then not yet fulfilled, while one to remove
        // the mark is.
        const markedId = now?.source === "MANUAL" ? now.site.id : null;
        return markedId === siteId;
      }),
    refresh: [["equipment"]],
    refused: ["Не сохранено", "Проверьте связь"],
    done: close,
  });
  // The present site is shown as selected whatever its source, but the mark can be taken off only
  // when it is a manual one; otherwise there is none to remove.
  return (
    <>
      <Loaded
        of={sites}
        wait={<Spinner />}
        missing="Не удалось загрузить. Проверьте связь"
        empty="Объектов нет — заведите объект в вебе, «Объекты»."
      >
        {(list) => (
          <Group gap="sm">
            {list.map(({ id, name }) => (
              <OptionRow
                key={id}
                title={name}
                selected={id === location?.site.id}
                onPress={() => mark.run(id)}
              />
            ))}
          </Group>
        )}
      </Loaded>
      <SideBySide buttons>
        {location?.source === "MANUAL" && (
          <PrimaryButton secondary title="Снять отметку" busy={mark.busy} onPress={() => mark.run(null)} />
        )}
        <PrimaryButton secondary title="Отмена" onPress={close} />
      </SideBySide>
    </>
  );
}
