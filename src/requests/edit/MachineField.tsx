/*
 * Lets the user choose the machine of a request, with buttons to change the chosen one or make a
 * new one. Pressing a row only writes equipmentId into the form's store; the choice reaches the
 * server when the whole form is saved. Once the work is handed in, the request's own machine is
 * shown alone and a press on it does nothing. The request's or the newly made machine is passed
 * apart from the list, so there is a row to show while the list is loading or has failed.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { equipmentOptions } from "@/equipment/queries";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RestOfList } from "@/ui/RestOfList";
import { SideBySide } from "@/ui/SideBySide";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { MachineRows } from "../CatalogRows";
import type { EditField } from "./editField";
import { isHandedIn } from "./editRules";

interface Props extends EditField {
  /** Created from this form. A long list may not have it. */
  made: Equipment | undefined;
  /** With a machine's id it is changed, else a new one is made. */
  openForm(id?: string): void;
}

export function MachineField({ form, request, clientId, made, openForm }: Props) {
  const { text } = useTheme();
  const mayAdd = useCan()("catalog:write");
  const isFixed = isHandedIn(request);
  // A handed-in request shows no list, so none is fetched for it.
  const machines = useQuery({ ...equipmentOptions(clientId), enabled: !isFixed });
  const chosenId = useRule(form, (typed) => typed.equipmentId);
  // Counts only while it is still the chosen one. When another row is pressed, the first row goes
  // back to the request's own machine.
  const madeNow = made?.id === chosenId ? made : undefined;
  // The list comes first, and the made machine steps in when the list doesn't have it. If neither
  // holds the chosen id, this is undefined and the button for changing it is hidden.
  const chosen = machines.data?.items.find(({ id }) => id === chosenId) ?? madeNow;
  const { kind: _, ...own } = request.equipment;
  return (
    <>
      <Text role="heading" style={[text.heading, { paddingTop: spacing.sm }]}>
        Техника
      </Text>
      {isFixed ? (
        <Group gap="sm">
          <MachineRows items={[own]} chosenId={own.id} onPress={() => {}} />
          <Text style={text.caption}>Работы по этой технике уже сданы — технику не поменять</Text>
        </Group>
      ) : (
        <>
          <MachineRows
            items={machines.data?.items ?? []}
            first={madeNow ?? own}
            chosenId={chosenId}
            end={<RestOfList of={machines} />}
            onPress={({ id }) => form.fill({ equipmentId: id })}
          />
          <Loaded of={machines} wait={<Spinner />} missing={({ message }) => message} retry="Повторить">
            {() => null}
          </Loaded>
        </>
      )}
      <SideBySide buttons>
        {!isFixed && mayAdd && chosen && (
          <PrimaryButton
            secondary
            title={`Изменить ${chosen.inventoryNumber}`}
            onPress={() => openForm(chosen.id)}
          />
        )}
        {!isFixed && mayAdd && <PrimaryButton secondary title="Новая техника" onPress={() => openForm()} />}
      </SideBySide>
    </>
  );
}
