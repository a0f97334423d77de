/*
 * Decides which links a user sees on his profile. profileLinks builds one viewer from the session
 * user, with a few answers worked out beforehand, and runs the when of each row in three tables
 * against it. Each group keeps the order of its table and may come out empty.
 */
import type { Href } from "expo-router";
import { can, type Permission } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { modeHasClients } from "@/model/company/companies";

/**
 * Works out once what several rows ask, so the tables stay short conditions.
 */
const viewerOf = (user: SessionUser) => ({
  ...user,
  solo: user.companyMode === "SOLO_ENGINEER",
  /** Engineers and those who work alone have a profile of their own. */
  ownProfile: user.role === "ENGINEER" || user.role === "OWNER",
  // An arrow function bound to this user's role and mode, not to the object, so a row may take it
  // out by destructuring and call it alone.
  can: (permission: Permission) => can(user.role, permission, user.companyMode),
});
type Viewer = ReturnType<typeof viewerOf>;

interface ProfileLink {
  title: string;
  to: Href;
  when(viewer: Viewer): boolean;
}

/** From the profile to the user's own screens. A row joins with its screen. */
const OWN_LINKS: readonly ProfileLink[] = [
  {
    title: "Мой профиль: марки, техника, работы, города, допуски",
    to: "/contractor-profile",
    // This row and the next split the same people by solo: whoever has ownProfile sees exactly one
    // of them.
    when: ({ ownProfile, solo }) => ownProfile && solo,
  },
  {
    title: "Мой профиль инженера: стаж, марки, допуски",
    to: "/engineer-profile",
    when: ({ ownProfile, solo }) => ownProfile && !solo,
  },
  {
    title: "Моя загрузка: часы по дням, выходные",
    to: "/my-load",
    when: ({ ownProfile }) => ownProfile,
  },
  {
    title: "Моя работа: заявки, нормо-часы, правки актов",
    to: "/my-work",
    when: ({ role }) => role === "ENGINEER",
  },
  {
    title: "Данные для пропуска: паспорт, автомобиль",
    to: "/pass-data",
    when: ({ role }) => role !== "OPERATOR",
  },
];

/** From the profile to what the company has agreed with others. */
const PARTNER_LINKS: readonly ProfileLink[] = [
  { title: "Свои сервисы", to: "/my-services", when: (viewer) => viewer.can("company:write") },
];

/** From the profile to the company's settings. A row joins with its screen. */
const COMPANY_LINKS: readonly ProfileLink[] = [
  {
    title: "Запросы цен и заказы запчастей",
    to: "/part-quotes",
    when: (viewer) => viewer.can("stock:read"),
  },
  {
    title: "Запчасти — продажи",
    to: "/parts-market",
    // The permission is required in any case; beyond it, either a mode with clients or at least
    // one manufacturer brand is enough. A missing list and an empty one both count as none.
    when: (viewer) =>
      viewer.can("parts:sell") && (modeHasClients(viewer.companyMode) || !!viewer.manufacturerBrands?.length),
  },
  { title: "Пользователи", to: "/staff", when: (viewer) => viewer.can("user:manage") },
  { title: "Тарифы для актов", to: "/tariffs", when: (viewer) => viewer.can("company:write") },
  {
    title: "Профиль исполнителя",
    to: "/contractor-profile",
    // Those who work alone are left out because the first of their own links goes to the same
    // screen.
    when: (viewer) => viewer.can("company:write") && !viewer.solo,
  },
  { title: "Реквизиты для актов", to: "/requisites", when: (viewer) => viewer.can("company:write") },
  {
    title: "Внутренняя ставка сервиса",
    to: "/repair-cost-rate",
    // Renamed to may so that it does not hide the imported can. Mode, role and permission must all
    // agree here.
    when: ({ companyMode, role, can: may }) =>
      companyMode === "SERVICE_CENTER" && role === "ADMIN" && may("company:write"),
  },
];

export function profileLinks(user: SessionUser) {
  const viewer = viewerOf(user);
  const shown = (links: readonly ProfileLink[]) => links.filter(({ when }) => when(viewer));
  return { own: shown(OWN_LINKS), partners: shown(PARTNER_LINKS), company: shown(COMPANY_LINKS) };
}
