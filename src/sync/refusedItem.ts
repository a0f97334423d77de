import type { Href } from "expo-router";
import type { Outbox, Refused } from "@/core/outbox";
import type { Question } from "@/device/dialogType";
import type { Line } from "@/ui/Lines";

/** Something that the user can do about work that the server has refused. */
export interface WayOut {
  text: string;
  to?: Href;
  ask?: Question;
  press?(): unknown;
  /** The alert when it fails: its title, and its text where the failure has none of its own. */
  refused?: readonly [title: string, fallback: string];
}

/** Work that the server has refused, as its user reads it. */
export interface RefusedItem {
  key: string;
  testID?: string;
  /** What it is and why it was refused. */
  lines: Line[];
  /** The files of its photos. */
  photos?: string[];
  ways: WayOut[];
}

/** The ways out for items of an outbox that the user decides on together. */
export const outboxWays = <Item extends object>(
  outbox: Outbox<Item>,
  items: readonly Refused<Item>[],
  remove = () => {
    for (const item of items) outbox.remove(item);
  },
): WayOut[] => [
  { text: "Отправить снова", press: () => void outbox.sendAgain(...items) },
  {
    text: "Удалить",
    ask: {
      title: "Удалить неотправленное?",
      text: "Это есть только на этом телефоне.",
      yes: "Удалить",
      no: "Оставить",
      destructive: true,
    },
    press: remove,
  },
];
