/*
 * Builds the text that hands a user his login, his temporary password and the address to work at.
 * The role decides whether the mobile app is offered beside the web version, and `reset` swaps the
 * opening about a new account for one about a new password.
 */
import type { Role } from "@/model/company/companies";
import { roleLabel } from "./peopleRules";

interface Invitation {
  companyName: string;
  fullName: string;
  role: Role;
  email: string;
  password: string;
  webUrl: string;
  /** The user exists already and has got a new password. */
  reset?: boolean;
}

/** The message with which a user gets his first password. */
export function staffInvitation(invitation: Invitation): string {
  const { companyName, fullName, role, email, password, reset } = invitation;
  // Names are written surname first: "Орлов Игорь Викторович" is greeted as "Игорь". A name of one
  // word serves as the greeting itself.
  const [surname, firstName = surname] = fullName.trim().split(/\s+/);
  // Slashes at the end are cut, so that adding `/download` does not double them.
  const web = invitation.webUrl.replace(/\/+$/, "");
  const usesApp = role === "ENGINEER" || role === "OPERATOR";
  // The spread lists add several lines or none, whereas the empty strings are kept as blank lines
  // between the parts.
  const lines = [
    `${firstName}, здравствуйте.`,
    reset
      ? `Пароль для входа в КАЛВОР (${companyName}) сброшен.`
      : `Для вас создана учётная запись в КАЛВОР — ${companyName}, роль: ${roleLabel(role).toLowerCase()}.`,
    "",
    ...(usesApp
      ? [
          "Где работать: мобильное приложение КАЛВОР для Android — скачать и установить:",
          `${web}/download`,
          "",
          "С компьютера — веб-кабинет:",
        ]
      : ["Где работать — веб-кабинет:"]),
    web,
    "",
    `Логин: ${email}`,
    `Временный пароль: ${password}`,
    "",
    "При первом входе придумайте свой пароль — до этого работать не получится.",
    ...(usesApp ? ["Разрешите приложению уведомления: так вы сразу узнаете о новых заявках."] : []),
  ];
  return lines.join("\n");
}
