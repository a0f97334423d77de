/*
 * Decides what a user may do from his role and his company's mode. A lookup goes first to the
 * exceptions of the mode and falls back to the general table of the role; what neither names is
 * not granted. `can` answers whether an action is open at all, and `isScopedToOwn` whether it must
 * then be limited to the user's own records, so code that reads or changes records needs both
 * answers. `abilitiesOf` turns the same lookups into plain flags for screens.
 */
import { COMPANY_MODES, type CompanyMode, modeHasClients, ROLES, type Role } from "../company/companies";
import type { CodeOf } from "../text/codes";
import type { SessionUser } from "./sessionUser";

/**
 * A permission added here is held by nobody until a table below grants it. The totals in the tests
 * run over this list.
 */
export const PERMISSIONS = [
  "request:list",
  "request:read",
  "request:create",
  "request:update",
  "request:assign",
  "request:accept",
  "request:arrive",
  "request:photo",
  "request:complete",
  "request:return",
  "request:close",
  "request:cancel",
  "request:restore",
  "act:download",
  "dashboard:read",
  "dashboard:export",
  "catalog:read",
  "catalog:write",
  "company:write",
  "client:read",
  "client:write",
  "user:listEngineers",
  "user:manage",
  "user:resetPassword",
  "audit:read",
  "exchange:publish",
  "exchange:offer",
  "claim:read",
  "claim:write",
  "claim:decide",
  "stock:read",
  "stock:write",
  "stock:vehicle",
  "parts:sell",
  "operator:report",
  "equipment:hours",
  "document:write",
  "downtime:write",
  "agreement:read",
  "agreement:write",
  "estimate:write",
  "estimate:approve",
  "pass:read",
  "operator:assign",
  "payments:read",
  "shift:report",
  "shift:read",
  "shift:write",
] as const;
export type Permission = CodeOf<typeof PERMISSIONS>;

/** `true` holds for every record of the company, "own" only for the user's own ones. */
type Grant = true | "own";
/**
 * A permission left out is not granted.
 */
type Grants = { readonly [P in Permission]?: Grant };
/** `null` takes away what the role has elsewhere. */
type ModeGrants = { readonly [P in Permission]?: Grant | null };

/**
 * Shared by DISPATCHER, by ADMIN through `dispatcher`, and by OWNER in SOLO_ENGINEER: a line added
 * here reaches all three.
 */
const runsRequests: Grants = {
  "request:list": true,
  "request:read": true,
  "request:create": true,
  "request:update": true,
  "request:assign": true,
  "request:close": true,
  "request:cancel": true,
  "act:download": true,
  "dashboard:read": true,
  "dashboard:export": true,
  "catalog:read": true,
  "catalog:write": true,
  "exchange:publish": true,
  "exchange:offer": true,
  "claim:read": true,
  "claim:write": true,
  "claim:decide": true,
  "stock:read": true,
  "stock:write": true,
  "parts:sell": true,
  "document:write": true,
  "estimate:write": true,
  "pass:read": true,
  "payments:read": true,
};
/**
 * ADMIN spreads this too. The two extra grants stay out of `runsRequests` so that OWNER does not
 * get them.
 */
const dispatcher: Grants = { ...runsRequests, "request:return": true, "user:listEngineers": true };

/** What a role may do in every company, unless the company's mode says otherwise. */
export const RBAC: Readonly<Record<Role, Grants>> = {
  DISPATCHER: dispatcher,
  ENGINEER: {
    "request:list": "own",
    "request:read": "own",
    "request:accept": "own",
    "request:arrive": "own",
    "request:photo": "own",
    "request:complete": "own",
    "act:download": "own",
    "catalog:read": true,
    "stock:vehicle": true,
  },
  MANAGER: {
    "request:list": true,
    "request:read": true,
    "act:download": true,
    "dashboard:read": true,
    "dashboard:export": true,
    "catalog:read": true,
    "user:listEngineers": true,
    "claim:read": true,
    "stock:read": true,
    "payments:read": true,
  },
  ADMIN: {
    ...dispatcher,
    "request:restore": true,
    "company:write": true,
    "user:manage": true,
    "user:resetPassword": true,
    "audit:read": true,
  },
  OWNER: {},
  OPERATOR: {},
};

/**
 * Roles not named here, such as ENGINEER, keep their general grants unchanged in the modes that
 * use this table.
 */
const withClients = {
  DISPATCHER: { "client:read": true, "client:write": true },
  MANAGER: { "client:read": true },
  ADMIN: { "client:read": true, "client:write": true },
} as const;

/**
 * ADMIN in FLEET_OWNER spreads this as well, so each `null` takes the permission from both roles.
 * Leaving such a line out would not do: the lookup would fall back to `RBAC`, where both hold it.
 */
const fleetDispatcher: ModeGrants = {
  "client:read": true,
  "client:write": true,
  "exchange:offer": null,
  "parts:sell": null,
  "downtime:write": true,
  "agreement:read": true,
  "estimate:write": null,
  "estimate:approve": true,
  "operator:assign": true,
  "shift:read": true,
  "shift:write": true,
};

/** Where a company's mode differs from `RBAC`. */
export const MODE_RBAC: Readonly<Record<CompanyMode, { readonly [R in Role]?: ModeGrants }>> = {
  FACTORY: {},
  SERVICE_CENTER: withClients,
  SOLO_ENGINEER: {
    ...withClients,
    OWNER: {
      ...runsRequests,
      "request:accept": true,
      "request:arrive": true,
      "request:photo": true,
      "request:complete": true,
      "request:restore": true,
      "company:write": true,
      "client:read": true,
      "client:write": true,
      "audit:read": true,
      "stock:vehicle": true,
    },
  },
  FLEET_OWNER: {
    DISPATCHER: fleetDispatcher,
    MANAGER: { "client:read": true, "agreement:read": true, "estimate:approve": true, "shift:read": true },
    ENGINEER: { "document:write": true },
    ADMIN: { ...fleetDispatcher, "agreement:write": true },
    OPERATOR: {
      "request:list": "own",
      "request:read": "own",
      "catalog:read": "own",
      "operator:report": "own",
      "equipment:hours": "own",
      "downtime:write": "own",
      "shift:report": "own",
    },
  },
};

/**
 * Finds the one grant that counts. The result may be `true`, "own", `null` or `undefined`, and the
 * last two both mean no.
 */
function grantOf(role: Role, permission: Permission, mode: CompanyMode) {
  // Types do not hold at run time, so both codes are checked before they serve as keys. Otherwise
  // an inherited name such as "constructor" would find something in the tables and pass as a role
  // or mode without grants.
  if (!ROLES.includes(role)) throw new Error(`Unknown role: ${role}`);
  if (!COMPANY_MODES.includes(mode)) throw new Error(`Unknown company mode: ${mode}`);
  // A mode lists just the roles it changes, and FACTORY lists none, hence the optional step.
  const special = MODE_RBAC[mode][role]?.[permission];
  // Must compare with `undefined`: `??` would also skip `null` and give a DISPATCHER in
  // FLEET_OWNER "exchange:offer" back from `RBAC`.
  return special === undefined ? RBAC[role][permission] : special;
}

/**
 * True for an "own" grant as well, so a yes here does not yet open every record of the company.
 */
export function can(role: Role, permission: Permission, companyMode: CompanyMode): boolean {
  const grant = grantOf(role, permission, companyMode);
  // Compared by value, not by truthiness: a name inherited from the object prototype yields a
  // function, which is truthy.
  return grant === true || grant === "own";
}

/** Whether the permission holds only for the user's own records. */
export function isScopedToOwn(role: Role, permission: Permission, companyMode: CompanyMode): boolean {
  // False both for a full grant and for no grant, so false alone permits nothing; ask `can` first.
  return grantOf(role, permission, companyMode) === "own";
}

/** The flags that screens test at once; all false without a user. */
export function abilitiesOf(user: Pick<SessionUser, "role" | "companyMode"> | null | undefined) {
  // Without a user this stops before `can`, which would throw on a missing role. A signed-in user
  // with an unknown role or mode still makes it throw.
  const may = (permission: Permission) => !!user && can(user.role, permission, user.companyMode);
  return {
    createRequests: may("request:create"),
    // An owner works alone and has nobody to assign.
    assign: user?.role !== "OWNER" && may("request:assign"),
    addCatalog: may("catalog:write"),
    engineer: user?.role === "ENGINEER",
    owner: user?.role === "OWNER",
    withClients: !!user && modeHasClients(user.companyMode),
    exchangePublish: may("exchange:publish"),
    exchangeOffer: may("exchange:offer"),
    dashboard: may("dashboard:read"),
    claims: may("claim:read"),
    claimWrite: may("claim:write"),
    operator: user?.role === "OPERATOR",
  };
}
/**
 * Derived from the returned object, so a new flag joins the type by itself.
 */
export type Abilities = ReturnType<typeof abilitiesOf>;
