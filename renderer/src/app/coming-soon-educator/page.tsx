import { RoleElsewhere } from "~/components/onboarding/role-elsewhere.tsx";

export default function ComingSoonEducatorPage() {
  return <RoleElsewhere visitor="educator" />;
}
