/*
 * Lets a user add a machine and choose whose it is. The owner is kept in the screen's state, as a
 * client or as null for the company itself; the picker changes it, and the form gets only its id.
 * The picker opens above the form without replacing it, so what is already typed stays while an
 * owner is chosen. Saving and cancelling both leave the screen.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { clientSearch } from "@/company/catalogQueries";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Client } from "@/model/company/clientBodies";
import type { CompanySettings } from "@/model/company/companyBodies";
import { Field } from "@/ui/Field";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useLeave } from "@/ui/useLeave";
import { EquipmentForm } from "./EquipmentForm";

type Owner = Pick<Client, "id" | "name">;

/**
 * The company's id is in the key although the address doesn't name it, so that the cached settings
 * of one company aren't shown for another.
 */
const ownCompany = (companyId: string | undefined) =>
  read<CompanySettings>(["company", "equipment-owner", companyId], at("company"));

/** Adds a machine of the company itself or of one of its clients. */
export function NewEquipmentScreen() {
  // Without a session or the right to add to the catalog the screen stays empty. The check stands
  // apart from NewEquipment so that the latter has a user from its first hook on.
  const { user } = useSession();
  return user && abilitiesOf(user).addCatalog ? <NewEquipment user={user} /> : null;
}

function NewEquipment({ user }: { user: SessionUser }) {
  const { text } = useTheme();
  const leave = useLeave();
  const { data: company } = useQuery(ownCompany(user.companyId));
  const [owner, setOwner] = useState<Owner | null>(null);
  const [isChoosing, setChoosing] = useState(false);
  // Null is a choice too, the company itself, and closes the picker just as a client does.
  const choose = (chosen: Owner | null) => {
    setOwner(chosen);
    setChoosing(false);
  };
  return (
    <Screen>
      <Group>
        <Text style={text.caption}>Владелец техники</Text>
        <Text style={text.body}>{owner?.name ?? "Моя техника"}</Text>
        {!owner && company && <Text style={text.caption}>{company.name}</Text>}
      </Group>
      {abilitiesOf(user).withClients && (
        <PrimaryButton
          secondary
          title={isChoosing ? "Закрыть выбор" : "Изменить владельца"}
          onPress={() => setChoosing(!isChoosing)}
        />
      )}
      {isChoosing && (
        <OwnerPicker companyId={user.companyId} companyName={company?.name} owner={owner} onChoose={choose} />
      )}
      <EquipmentForm clientId={owner?.id ?? null} onCreated={leave} onCancel={leave} />
    </Screen>
  );
}

interface OwnerPickerProps {
  companyId: string | undefined;
  companyName: string | undefined;
  owner: Owner | null;
  onChoose(owner: Owner | null): void;
}

function OwnerPicker({ companyId, companyName, owner, onChoose }: OwnerPickerProps) {
  const [search, setSearch] = useState("");
  // The search is trimmed, so "abc" and "abc " ask for the same clients. Only the items are
  // selected, which gives Loaded a plain list.
  const clients = useQuery({ ...clientSearch(companyId, search.trim()), select: ({ items }) => items });
  // The company's own row stands outside Loaded, so it can be picked while the clients load, when
  // they fail and when none is found.
  return (
    <>
      <OptionRow
        title="Моя техника"
        subtitle={companyName}
        selected={!owner}
        onPress={() => onChoose(null)}
      />
      <Field {...useSearchPlace()} label="Поиск клиента" value={search} onChangeText={setSearch} />
      <Loaded
        of={clients}
        wait="Загрузка…"
        failed={({ message }) => message}
        retry="Повторить поиск"
        empty="Клиенты не найдены"
      >
        {(found) => (
          <Group gap="sm">
            {found.map((client) => (
              <OptionRow
                key={client.id}
                title={client.name}
                selected={client.id === owner?.id}
                onPress={() => onChoose(client)}
              />
            ))}
          </Group>
        )}
      </Loaded>
    </>
  );
}
