import { z } from "zod";
import { COMPANY_MODES } from "../company/companies";
import { LEGAL_FORMS, requisitesFormatIssues } from "../company/requisites";
import { SITE_CAMPAIGN_RE, SITE_SOURCE_RE } from "../company/siteSources";
import { emailText, idSchema } from "../server/bodyFields";
import { LIMITS } from "../server/limits";
import { normalizePhone } from "../text/phones";
import { TIME_ZONE_IDS } from "../time/timeZones";
import { PASSWORD_TOO_LONG, passwordSchema } from "./password";

const WRONG_EMAIL = "Некорректный адрес электронной почты";

/** A password that exists already: it may be older than the rule for new ones. */
const knownPassword = (missing: string) =>
  z.string().min(1, missing).max(LIMITS.MAX_PASSWORD_LENGTH, PASSWORD_TOO_LONG);

export const loginSchema = z.object({
  email: z.email(WRONG_EMAIL),
  password: knownPassword("Введите пароль"),
  /** What the client keeps from an earlier confirmation, so that the server asks for no code. */
  deviceToken: z.string().min(20).max(200).optional(),
});
export type LoginInput = z.infer<typeof loginSchema>;

export const loginVerifySchema = z.object({
  challengeId: idSchema,
  code: z
    .string()
    .trim()
    .regex(/^[0-9]{6}$/, "Код — 6 цифр из письма"),
});

export const loginResendSchema = z.object({ challengeId: idSchema });

export const refreshSchema = z.object({ refreshToken: z.string().min(1) });

/** A label of the visit that led to the registration. One that does not fit never refuses the body. */
const visitLabel = (form: RegExp) => z.string().regex(form).nullable().default(null).catch(null);

export const registerOrganizationSchema = z
  .object({
    mode: z.enum(COMPANY_MODES),
    organizationName: z.string().trim().min(2, "Укажите название организации или ваше имя").max(200),
    legalForm: z.enum(LEGAL_FORMS).optional(),
    inn: z.preprocess<unknown, z.ZodOptional<z.ZodString>, string | undefined>(
      (inn: unknown) => (inn === "" ? undefined : inn),
      z
        .string()
        .trim()
        // Ends the check: the rule below would name a second length for the same number.
        .regex(/^([0-9]{10}|[0-9]{12})$/, {
          error: "ИНН — 10 цифр у организации или 12 у ИП и самозанятого",
          abort: true,
        })
        .optional(),
    ),
    fullName: z.string().trim().min(3, "Укажите ФИО").max(200),
    email: emailText(WRONG_EMAIL),
    phone: z.string().trim().max(30).transform(normalizePhone).optional(),
    timeZone: z.enum(TIME_ZONE_IDS).optional(),
    password: passwordSchema,
    consent: z.literal(true, "Нужно согласие на обработку персональных данных"),
    termsAccepted: z.literal(true, "Нужно принять пользовательское соглашение"),
    /** People never see this field of the web form; programs that fill in everything do. */
    website: z.string().max(0).optional(),
    afterDemo: z.boolean().default(false),
    visitSource: visitLabel(SITE_SOURCE_RE),
    visitCampaign: visitLabel(SITE_CAMPAIGN_RE),
    statusToken: z.string().trim().min(10).max(60).optional(),
    supplierToken: z.string().trim().min(10).max(64).optional(),
  })
  .superRefine(({ mode, inn, legalForm = mode === "SOLO_ENGINEER" ? "SELF_EMPLOYED" : "LEGAL" }, context) => {
    for (const { field, message } of requisitesFormatIssues({ legalForm, inn }, mode)) {
      context.addIssue({ code: "custom", path: [field], message });
    }
  });
export type RegisterOrganizationInput = z.input<typeof registerOrganizationSchema>;

export const changePasswordSchema = z.object({
  currentPassword: knownPassword("Введите текущий пароль"),
  newPassword: passwordSchema,
});

export const forgotPasswordSchema = z.object({ email: emailText("Введите адрес почты") });

export const passwordByLinkSchema = z.object({
  token: z.string().min(20).max(2000),
  newPassword: passwordSchema,
});

export const resetPasswordSchema = z.object({ newPassword: passwordSchema });

export const confirmEmailSchema = z.object({ token: z.string().trim().min(20).max(200) });

export const changeEmailSchema = z.object({ email: emailText(WRONG_EMAIL).pipe(z.string().max(200)) });

export const notificationFeedQuerySchema = z.object({
  background: z.literal("1").optional(),
  permission: z.enum(["granted", "denied"]).optional(),
});

export const pushProviderSchema = z.enum(["RUSTORE"]);

const pushToken = z.string().trim().min(1).max(512);

export const mePushTokenSchema = z.object({ provider: pushProviderSchema, token: pushToken });

export const mePushTokenDeleteSchema = z.object({ token: pushToken.optional() });

/** The registration of older apps. */
export const pushTokenSchema = z.object({
  token: z.string().trim().min(1),
  platform: z.enum(["ios", "android"]),
});
