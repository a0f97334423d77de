/*
 * Turns the links that cardLinks picks for a view into secondary buttons.
 */
import { router } from "expo-router";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { cardLinks } from "./cardLinkRules";
import type { CardView } from "./cardView";

/**
 * Titles double as React keys, so they must differ within one view.
 */
export function CardLinks(view: CardView) {
  return (
    <SideBySide buttons>
      {cardLinks(view).map(({ title, to }) => (
        <PrimaryButton key={title} secondary title={title} onPress={() => router.push(to(view.request))} />
      ))}
    </SideBySide>
  );
}
