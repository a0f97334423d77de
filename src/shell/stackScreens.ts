interface StackScreen {
  /** The route's path. */
  name: string;
  title?: string;
  /** A page is pushed, a modal slides up; "bare" has no header. */
  as: "page" | "modal" | "bare";
}

/** Every screen above the tabs. A row joins with its route file. */
export const STACK_SCREENS: StackScreen[] = [
  { name: "(tabs)", as: "bare" },
  { name: "login", as: "bare" },
  { name: "change-password", title: "Смена пароля", as: "page" },
  { name: "request/[id]/index", title: "Заявка", as: "page" },
  { name: "request/[id]/decline", title: "Отклонить заявку", as: "modal" },
];
