import { useLocalSearchParams } from "expo-router";
import { isUuid } from "@/model/server/ids";

type Param = "title" | "current" | "permit" | "repeatForDowntimeId" | "previousNumber" | "checkAnswers";

/**
 * What the link to an operator's screen says of the machine. It can carry anything, and each name twice: what is no id
 * counts as missing, because ids name files on the phone.
 */
export function useMachineParams(): Partial<Record<Param | "equipmentId", string>> & { title: string } {
  const params = useLocalSearchParams();
  const textOf = (name: string) => [params[name]].flat()[0];
  const idOf = (name: string) => {
    const id = textOf(name);
    return isUuid(id) ? id : undefined;
  };
  return {
    equipmentId: idOf("equipmentId"),
    title: textOf("title") ?? "",
    current: textOf("current"),
    permit: textOf("permit"),
    repeatForDowntimeId: idOf("repeatForDowntimeId"),
    previousNumber: textOf("previousNumber"),
    checkAnswers: textOf("checkAnswers"),
  };
}
