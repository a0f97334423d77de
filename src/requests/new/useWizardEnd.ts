/*
 * Decides where the user goes after the wizard's request has been created, and which follow-up
 * questions are put. The hook replaces the wizard with the request's page or its assigning page,
 * then may offer to ask suppliers for prices. `offerEditing` stands apart from the hook and needs
 * no more than the request's id. Both questions leave the user where he is if he declines.
 */
import { router, useNavigation, useRoute } from "expo-router";
import { ask } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestPath, requestScreenPath } from "@/model/requests/requestLinks";
import type { WorkType } from "@/model/templates/templates";
import { missingPartsText, splitTemplateParts } from "@/model/templates/workTypes";
import { useGoOn } from "@/ui/useGoOn";
import type { RepeatAction } from "../intakes/repeatActions";

interface End {
  repeatAction: RepeatAction | null;
  template: WorkType | null;
  /** The user may ask suppliers for prices. */
  stock: boolean;
}

/** Where the wizard leads once its request exists. */
export function useWizardEnd({ repeatAction, template, stock }: End) {
  const navigation = useNavigation();
  const { key } = useRoute();
  const goOn = useGoOn();
  return {
    // The state is read at the time of the call, so it can tell after a long send whether the
    // wizard's route is still in the stack.
    isOpen: () => !!navigation.getState()?.routes.some((route) => route.key === key),
    openRequest: ({ id, availableTransitions }: RequestDetail) => {
      // The server's list of transitions has the last word: a DIAGNOSE repeat without ASSIGN opens
      // the plain request page.
      const isForAssigning = repeatAction === "DIAGNOSE" && availableTransitions.includes("ASSIGN");
      goOn(() => {
        // Replacing takes the finished wizard out of the stack, so going back does not return to
        // it. The price question starts after this, so its push lands on top of the request.
        router.replace(isForAssigning ? requestScreenPath(id, "assign") : requestPath(id));
        if (template && stock) void offerPrices(id, template);
      });
    },
  };
}

/** The server has made the request of an earlier try. */
export async function offerEditing(requestId: string): Promise<void> {
  const wantsToEdit = await ask({
    title: "Создана первая версия заявки",
    text: "Последние правки в неё не попали — внесите их",
    yes: "Изменить заявку",
    no: "Позже",
  });
  if (wantsToEdit) router.push(requestScreenPath(requestId, "edit"));
}

/** The catalog lacks some of the template's parts: suppliers may have them. */
async function offerPrices(requestId: string, { id: workTypeId, parts }: WorkType): Promise<void> {
  const { missing } = splitTemplateParts(parts);
  // With a full catalog there is nothing to ask, so no dialog appears.
  if (missing.length === 0) return;
  const wantsPrices = await ask({
    title: "Нет в справочнике",
    text: `${missingPartsText(missing)} — запросить цены у поставщиков?`,
    yes: "Запросить цены",
    no: "Позже",
  });
  if (wantsPrices) router.push({ pathname: "/part-quotes/new", params: { requestId, workTypeId } });
}
