/**
 * Lists the screens of the stack with their titles, their look and whether guests may open them.
 * The names serve as more than labels: openTarget.ts turns each into a pattern, dropping a final
 * "/index" and letting a part such as "[id]" stand for one segment of a path. So
 * "request/[id]/index" makes /request/7 a known screen, and "equipment/index" does the same for
 * /equipment. A notification that leads to a path with neither a matching row here nor a place
 * among the tabs opens the home instead, so renaming or removing a row also changes where
 * notifications lead.
 */
interface StackScreen {
  /** The route's path. */
  name: string;
  /**
   * The "bare" rows leave the title out, as they have no header to put it in, while the page and
   * modal rows all give one. The type does not enforce this: a page without a title compiles, so a
   * new row needs a look at both fields. The text is fixed for the route and can't name the record
   * shown: "request/[id]/index" is "Заявка" for request 7 and request 8 alike.
   */
  title?: string;
  /** A page is pushed, a modal slides up; "bare" has no header. */
  as: "page" | "modal" | "bare";
  /** Its header does not lead to the search. */
  withoutSearch?: boolean;
  /** It also opens while nobody is signed in, or leads on by itself. */
  forGuests?: boolean;
}

/** Every screen above the tabs. A row joins with its route file. */
export const STACK_SCREENS: StackScreen[] = [
  { name: "(tabs)", as: "bare" },
  { name: "login", as: "bare", forGuests: true },
  { name: "register", title: "Регистрация", as: "page", withoutSearch: true, forGuests: true },
  { name: "change-password", title: "Смена пароля", as: "page", withoutSearch: true, forGuests: true },
  { name: "feedback", title: "Сообщить о проблеме", as: "modal" },
  { name: "notification-digest", title: "Сводка за смену", as: "page" },
  { name: "push", as: "bare", forGuests: true },
  { name: "o/[id]", as: "bare", forGuests: true },
  { name: "my-feedback", title: "Мои сообщения", as: "page" },
  { name: "search", title: "Поиск", as: "page", withoutSearch: true },
  { name: "request-views", title: "Подборки заявок", as: "page" },
  { name: "intakes", title: "Обращения", as: "page" },
  { name: "request/new", title: "Новая заявка", as: "modal" },
  { name: "request/[id]/index", title: "Заявка", as: "page", forGuests: true },
  { name: "request/[id]/assign", title: "Назначить инженера", as: "modal" },
  { name: "request/[id]/edit", title: "Изменить заявку", as: "modal" },
  { name: "+not-found", title: "Страница не найдена", as: "page", forGuests: true },
  { name: "request/[id]/complete", title: "Завершение работ", as: "modal" },
  { name: "request/[id]/decline", title: "Отклонить заявку", as: "modal" },
  { name: "client/[id]", title: "Клиент", as: "page" },
  { name: "requisites", title: "Реквизиты для актов", as: "page" },
  { name: "contractor-profile", title: "Профиль исполнителя", as: "page" },
  { name: "engineer-profile", title: "Мой профиль инженера", as: "page" },
  { name: "engineer-credential", title: "Аттестация или допуск", as: "modal" },
  { name: "pass-data", title: "Данные для пропуска", as: "page" },
  { name: "client/new", title: "Новый клиент", as: "modal" },
  { name: "equipment/new", title: "Новая техника", as: "modal" },
  { name: "request/[id]/close", title: "Стоимость и закрытие", as: "modal" },
  { name: "request/[id]/return", title: "Вернуть на доработку", as: "modal" },
  { name: "request/[id]/external-complete", title: "Работы сданы", as: "modal" },
  { name: "acceptance", title: "Приёмка работ", as: "page" },
  { name: "equipment/index", title: "Техника", as: "page" },
  { name: "equipment/[id]", title: "Машина", as: "page" },
  { name: "equipment/document", title: "Документ", as: "modal" },
  { name: "equipment/past-repair", title: "Ремонт до КАЛВОР", as: "modal" },
  { name: "maintenance-plan", title: "План ТО", as: "page" },
  { name: "my-stock", title: "Склад в моей машине", as: "page" },
  { name: "refill/[id]", title: "Пополнение", as: "modal" },
  { name: "request/[id]/addition", title: "Дополнительные работы", as: "modal" },
  { name: "request/[id]/addition-sign", title: "Подпись заказчика", as: "modal" },
  { name: "request/[id]/part-need", title: "Нужны запчасти", as: "modal" },
  { name: "staff/index", title: "Пользователи", as: "page" },
  { name: "staff/new", title: "Новый пользователь", as: "modal" },
  { name: "staff/[id]", title: "Пользователь", as: "page" },
  { name: "staff/edit", title: "Изменить пользователя", as: "modal" },
  { name: "request/[id]/estimate", title: "Смета", as: "modal" },
  { name: "staff/absence", title: "Отсутствие", as: "modal" },
  { name: "staff/absence-reassign", title: "Заявки на время отсутствия", as: "modal" },
  { name: "stock-part", title: "Запчасть", as: "page" },
  { name: "stock-cell-counts", title: "Пересчёт по ячейкам", as: "page" },
  { name: "today", title: "Сегодня", as: "page" },
  { name: "my-load", title: "Моя загрузка", as: "page" },
  { name: "schedule", title: "Загрузка инженеров", as: "page" },
  { name: "my-work", title: "Моя работа", as: "page" },
  { name: "staff/document", title: "Документ сотрудника", as: "modal" },
  { name: "part-quotes/index", title: "Запросы цен", as: "page" },
  { name: "part-quotes/new", title: "Запрос цен", as: "modal" },
  { name: "part-quotes/suppliers", title: "Мои поставщики", as: "page" },
  { name: "parts-market/index", title: "Запчасти — продажи", as: "page" },
  { name: "parts-market/[id]", title: "Запрос покупателя", as: "page" },
];
