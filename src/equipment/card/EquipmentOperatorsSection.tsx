/*
 * Lists a machine's operators and, with the "operator:assign" right, lets the user unpin one or
 * pin another. The operators come from the caller; both changes send a request under the machine's
 * address and then refresh the queries they touch. Unpinning asks for a confirmation first.
 * Pinning goes through a picker that opens in place and closes when the change is done.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { taken, vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { telLink } from "@/model/text/phones";
import { fleetOperators } from "@/staff/fleetOperators";
import { Banner } from "@/ui/Banner";
import { Entries } from "@/ui/Entries";
import { ErrorText } from "@/ui/ErrorText";
import { Group } from "@/ui/Group";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { equipmentDetail } from "./cardQueries";

type Operator = NonNullable<Equipment["operators"]>[number];

/**
 * A machine without the field counts as one with no operators, so the checks on a changed machine
 * can rely on a list.
 */
const operatorsOf = ({ operators = [] }: Equipment): readonly Operator[] => operators;

/**
 * Users are refreshed along with the machines because each user carries equipmentIds, from which
 * the picker counts the machines.
 */
const CHANGED = {
  refresh: [["equipment"], ["users"]],
  refused: ["Не сохранено", "Проверьте связь"],
} as const;

/** Who drives the machine and reports on it from the phone. */
export function EquipmentOperatorsSection(props: { equipmentId: string; operators: readonly Operator[] }) {
  const { equipmentId, operators } = props;
  const mayAssign = useCan()("operator:assign");
  const unpin = useChange({
    ...CHANGED,
    ask: ({ fullName }: Operator) => ({
      title: "Открепить оператора?",
      text: `${fullName} больше не увидит эту машину в приложении.`,
      yes: "Да, открепить",
      destructive: true,
    }),
    send: ({ id }) => api(at("equipment", equipmentId, "operators", id), { method: "DELETE" }),
    // The unpinning counts as done once this id is gone from the machine's operators.
    taken: ({ id }) => vanishes(equipmentDetail(equipmentId), operatorsOf, id),
  });
  // An operator's permit is a text about what is wrong with it, so its line appears only when
  // there is something to warn of.
  return (
    <Section title="Операторы">
      {operators.length === 0 && (
        <Banner
          tone="warn"
          tinted
          body="Оператор не закреплён — о поломке и моточасах этой машины с телефона никто не сообщит."
        />
      )}
      <Entries of={operators}>
        {(operator) => (
          <Lines
            of={[
              operator.fullName,
              operator.phone && { text: operator.phone, to: telLink(operator.phone) },
              operator.permit && { text: `Удостоверение не подходит: ${operator.permit}`, tone: "warn" },
              mayAssign && { text: "Открепить", tone: "crit", press: () => unpin.run(operator) },
            ]}
          />
        )}
      </Entries>
      {mayAssign && (
        <InPlace title="Закрепить оператора">
          {(close) => <OperatorPicker equipmentId={equipmentId} pinned={operators} close={close} />}
        </InPlace>
      )}
    </Section>
  );
}

interface PickerProps {
  equipmentId: string;
  pinned: readonly Operator[];
  close(): void;
}

function OperatorPicker({ equipmentId, pinned, close }: PickerProps) {
  const { text } = useTheme();
  const users = useQuery(fleetOperators());
  // Leaves out other roles, inactive users and those already pinned here; an operator of other
  // machines stays in. Until the users are loaded this is undefined, not an empty list, so the
  // text about no free operators doesn't show too early.
  const free = users.data?.filter(
    ({ id, role, isActive }) => role === "OPERATOR" && isActive && !pinned.some((known) => known.id === id),
  );
  const pin = useChange({
    ...CHANGED,
    send: (userId: string) =>
      api<readonly Operator[]>(at("equipment", equipmentId, "operators"), {
        method: "POST",
        body: { userId },
      }),
    // Gives the whole list of operators, the same shape as the answer to the POST, so that done
    // can look up the permit in either. Undefined means that the user isn't pinned.
    taken: (userId) =>
      taken(equipmentDetail(equipmentId), (now) => {
        const operators = operatorsOf(now);
        return operators.some(({ id }) => id === userId) ? operators : undefined;
      }),
    done: (operators, userId) => {
      close();
      // Only the operator just pinned is looked at, not the others on the machine. A permit
      // problem doesn't prevent the pinning; it is told afterwards, with the picker already
      // closed.
      const permit = operators?.find(({ id }) => id === userId)?.permit;
      if (permit) tell("Оператор закреплён", `${permit}. Проверьте документы сотрудника`);
    },
  });
  // The error needs both a failure and no data, so a failed reload leaves an earlier list in use.
  return (
    <>
      {users.isLoading && <Spinner />}
      {!users.data && users.isError && <ErrorText text="Не удалось загрузить. Проверьте связь" />}
      {free?.length === 0 && (
        <Text style={text.secondary}>
          Свободных операторов нет. Новый — «Профиль» → «Пользователи», роль «Оператор».
        </Text>
      )}
      <Group gap="sm">
        {free?.map(({ id, fullName, equipmentIds }) => (
          <OptionRow
            key={id}
            title={fullName}
            subtitle={equipmentIds?.length ? `машин: ${equipmentIds.length}` : "без машин"}
            onPress={() => pin.run(id)}
          />
        ))}
      </Group>
      <PrimaryButton secondary title="Отмена" busy={pin.busy} onPress={close} />
    </>
  );
}
