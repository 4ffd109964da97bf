import { LoaderCircle, type LucideProps } from "lucide-react";

export const Spinner = (props: LucideProps) => (
  <LoaderCircle className="motion-safe:animate-spin" {...props} />
);
