import { RoleElsewhere } from "~/components/onboarding/role-elsewhere.tsx";

export default function ComingSoonParentPage() {
  return <RoleElsewhere visitor="parent" />;
}
