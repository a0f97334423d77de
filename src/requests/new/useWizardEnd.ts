import { router, useNavigation, useRoute } from "expo-router";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useLeave } from "@/ui/useLeave";
import type { RepeatAction } from "../intakes/repeatActions";

/** Where the wizard leads once its request exists. On a slow link the user may have gone on to something else. */
export function useWizardEnd(repeatAction: RepeatAction | null) {
  const navigation = useNavigation();
  const { key } = useRoute();
  const leave = useLeave();
  return {
    isOpen: () => !!navigation.getState()?.routes.some((route) => route.key === key),
    openRequest: ({ id, availableTransitions }: RequestDetail) => {
      const isForAssigning = repeatAction === "DIAGNOSE" && availableTransitions.includes("ASSIGN");
      if (navigation.isFocused()) router.replace(isForAssigning ? `/request/${id}/assign` : `/request/${id}`);
      else leave();
    },
  };
}
