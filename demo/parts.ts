// The subsystems of the demo server, in any order: one line each.
// biome-ignore-all assist/source/organizeImports: two branches that each add a line shall not meet in the sorting
export { acceptance } from "./parts/acceptance";
export { acts } from "./parts/acts";
export { additions } from "./parts/additions";
export { companies } from "./parts/companies";
export { companyCards } from "./parts/companyCards";
export { catalogDedup } from "./parts/catalogDedup";
export { requestForms } from "./parts/requestForms";
export { clients } from "./parts/clients";
export { customerLinks } from "./parts/customerLinks";
export { externalWorks } from "./parts/externalWorks";
export { equipment } from "./parts/equipment";
export { intakes } from "./parts/intakes";
export { machineCards } from "./parts/machineCards";
export { notifications } from "./parts/notifications";
export { photoFiles } from "./parts/photos";
export { requests } from "./parts/requests";
export { signIns } from "./parts/signIns";
export { sites } from "./parts/sites";
export { stock } from "./parts/stock";
export { users } from "./parts/users";
export { workTypes } from "./parts/workTypes";
export { assignment } from "./parts/assignment";
export { savedViews } from "./parts/savedViews";
export { claims } from "./parts/claims";
export { repairPlans } from "./parts/repairPlans";
export { stockMoves } from "./parts/stockMoves";
