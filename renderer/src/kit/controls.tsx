import { ArrowRight, Pencil } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Chips, ChoiceCard, Segmented, ToggleChip } from "~/components/choices.tsx";
import { Field, FormError, Input, SearchInput, TextArea } from "~/components/field.tsx";
import { BackButton, IconButton } from "~/components/icon-button.tsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { OptionButton, OptionItem } from "~/components/option.tsx";
import { Pill, Section } from "~/components/page-kit.tsx";
import { Select } from "~/components/select.tsx";
import { Slider } from "~/components/slider.tsx";
import { Checkbox, Switch, SwitchRow } from "~/components/switch.tsx";
import { Tabs } from "~/components/tabs.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

const LINE = "mb-3 flex flex-wrap items-center gap-2.5";
const choices = (...labels: string[]) => labels.map((label) => ({ id: label, label }));

export function Actions() {
  const [isSending, setSending] = useState(false);
  return (
    <Section title="Actions">
      <div className={LINE}>
        <Action>
          Start test <ArrowRight />
        </Action>
        <Action kind="secondary">Full mock</Action>
        <Action kind="quiet">Keep going</Action>
      </div>
      <div className={LINE}>
        <Action disabled>Disabled</Action>
        <Action kind="secondary" disabled>
          Disabled
        </Action>
        <Action busy={isSending && "Signing in..."} onClick={() => setSending(true)}>
          Sign in
        </Action>
        <Action busy="Signing in...">Sign in</Action>
      </div>
      <div className={LINE}>
        <Action kind="destructive">Remove</Action>
        <Action compact kind="secondary">
          Practise
        </Action>
        <Action compact kind="quiet" href={pathTo("home")}>
          Learn
        </Action>
        <BackButton />
        <IconButton icon={Pencil} label="Edit" />
      </div>
    </Section>
  );
}

export function Fields() {
  const [length, setLength] = useState("40 Qs");
  const [isOn, setOn] = useState(true);
  const [search, setSearch] = useState("");
  return (
    <Section title="Fields">
      <Field label="Full name" className="mb-3">
        <Input placeholder="As on your exam slip" />
      </Field>
      <Field label="Phone number" error="Enter a valid number, like 0803 123 4567." className="mb-3">
        <Input defaultValue="0803 12" />
      </Field>
      <Field label="Your question" note="As many words as you need." className="mb-3">
        <TextArea />
      </Field>
      <FormError>Wrong email address or password.</FormError>
      <div className={`${LINE} mt-3`}>
        <SearchInput
          label="Search subjects"
          placeholder="Search subjects"
          value={search}
          onChange={setSearch}
        />
        <Select
          aria-label="Length"
          items={choices("20 Qs", "40 Qs", "60 Qs")}
          value={length}
          onChange={setLength}
        />
        <Switch aria-label="On" checked={isOn} onChange={setOn} />
        <Switch aria-label="Off" checked={!isOn} onChange={(off) => setOn(!off)} />
        <Checkbox aria-label="Ticked" checked={isOn} onChange={setOn} />
        <Checkbox checked={!isOn} onChange={(off) => setOn(!off)}>
          Not ticked
        </Checkbox>
      </div>
      <div className="surface">
        <SwitchRow
          title="Instant Corrections"
          subtitle="View answers immediately after selection"
          checked={isOn}
          onChange={setOn}
        />
      </div>
    </Section>
  );
}

export function Choosing() {
  const [view, setView] = useState("Topics");
  const [pace, setPace] = useState("Steady");
  const [filter, setFilter] = useState("All");
  const [tab, setTab] = useState("Profile");
  const [isChosen, setIsChosen] = useState(true);
  const [distance, setDistance] = useState(15);
  return (
    <Section title="Choosing">
      <Slider
        label="Object to lens in cm"
        value={distance}
        valueText={String(distance)}
        min={10}
        max={40}
        step={1}
        onChange={setDistance}
      />
      <div className={LINE}>
        <Segmented
          label="View"
          items={choices("Topics", "Papers", "Years")}
          value={view}
          onChange={setView}
        />
      </div>
      <div className={LINE}>
        <Chips
          label="Filter"
          items={choices("All", "Wrong", "Left blank")}
          value={filter}
          onChange={setFilter}
        />
      </div>
      <div className={LINE}>
        <ToggleChip isOn={isChosen} onClick={() => setIsChosen(!isChosen)}>
          Physics
        </ToggleChip>
        <ToggleChip isOn={false}>Music</ToggleChip>
      </div>
      <div className="grid grid-cols-2 gap-2.5">
        {["Steady", "Intensive"].map((title) => (
          <ChoiceCard
            key={title}
            name="pace"
            title={title}
            note="Two hours a day"
            isChosen={title === pace}
            onChoose={() => setPace(title)}
          />
        ))}
      </div>
      <Tabs label="Settings" items={choices("Profile", "Reminders", "Storage")} value={tab} onChange={setTab}>
        <p className="note py-3">{tab}</p>
      </Tabs>
      <div className={LINE}>
        <Pill>Suggested</Pill>
        <Pill tone="blue">New</Pill>
        <Pill tone="right">Secure</Pill>
        <Pill tone="warm">Needs work</Pill>
      </div>
      <div className={LINE}>
        <Lozenge>A</Lozenge>
        <Lozenge state="chosen">B</Lozenge>
        <Lozenge state="right" />
        <Lozenge state="wrong" />
      </div>
      <div className="grid gap-2">
        <OptionButton sign="A" isChosen={false} disabled={false} onChoose={() => {}}>
          Liver
        </OptionButton>
        <OptionButton sign="B" mark="chosen" isChosen disabled={false} onChoose={() => {}}>
          Spleen
        </OptionButton>
        <ul className="grid gap-2">
          <OptionItem sign="C" mark="wrong">
            Kidney <small>Your answer</small>
          </OptionItem>
          <OptionItem sign="D" mark="right">
            Pancreas <small>Correct answer</small>
          </OptionItem>
        </ul>
      </div>
    </Section>
  );
}
