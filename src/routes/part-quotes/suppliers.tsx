export { SupplierContactsScreen as default } from "@/parts/suppliers/SupplierContactsScreen";
