import { router, useNavigation, useRoute } from "expo-router";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { useGoOn } from "@/ui/useGoOn";
import type { RepeatAction } from "../intakes/repeatActions";

/** Where the wizard leads once its request exists. */
export function useWizardEnd(repeatAction: RepeatAction | null) {
  const navigation = useNavigation();
  const { key } = useRoute();
  const goOn = useGoOn();
  return {
    isOpen: () => !!navigation.getState()?.routes.some((route) => route.key === key),
    openRequest: ({ id, availableTransitions }: RequestDetail) => {
      const isForAssigning = repeatAction === "DIAGNOSE" && availableTransitions.includes("ASSIGN");
      goOn(() => router.replace(isForAssigning ? `/request/${id}/assign` : `/request/${id}`));
    },
  };
}
