import { useQuery } from "@tanstack/react-query";
import { Play } from "lucide-react";
import { useEffect, useState } from "react";
import { Action } from "~/components/action.tsx";
import { ToggleChip } from "~/components/choices.tsx";
import { Skeleton } from "~/components/skeleton.tsx";
import { SwitchRow } from "~/components/switch.tsx";
import { feedback, getFeedbackPrefs, setFeedbackPrefs } from "~/lib/feedback.ts";
import { fetchServerVoices, speak, stopSpeech } from "~/lib/speech/speech.ts";
import { tellNoVoice } from "~/lib/speech/tell-no-voice.ts";
import { getVoicePrefs, setVoicePrefs, type VoicePrefs } from "~/lib/speech/voice-prefs.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { SettingsSection } from "./settings-section.tsx";

export const SoundTab = () => (
  <>
    <SoundEffects />
    <Narration />
  </>
);

function SoundEffects() {
  const { soundEnabled } = getFeedbackPrefs(useStored(stored.feedbackPrefs));

  function change(isOn: boolean) {
    setFeedbackPrefs({ soundEnabled: isOn });
    if (isOn) feedback("system.success");
  }
  return (
    <SettingsSection
      title="Sound effects"
      description="Short cues when an answer is right or wrong, and when you finish a lesson or a test. Nothing plays while you are just moving around."
    >
      <div className="surface">
        <SwitchRow
          title="Play sound effects"
          subtitle="The same cues as the mobile app."
          checked={soundEnabled}
          onChange={change}
        />
      </div>
    </SettingsSection>
  );
}

function Narration() {
  const { useServerVoice, voice } = getVoicePrefs(useStored(stored.voicePrefs));
  const [isPlaying, setIsPlaying] = useState(false);
  useEffect(() => stopSpeech, []);

  /** Stops reading aloud, because the current speech still uses the previous voice. */
  function change(prefs: Partial<VoicePrefs>) {
    setVoicePrefs(prefs);
    stopSpeech();
    setIsPlaying(false);
  }
  function preview() {
    const end = () => setIsPlaying(false);
    const fail = () => {
      end();
      tellNoVoice();
    };
    setIsPlaying(true);
    speak(SAMPLE, { feature: "voice_preview", onEnd: end, onError: fail });
  }
  return (
    <SettingsSection
      title="Narration"
      description="Explainers, notes and the AI tutor can be read aloud in Vazuzevu's own voice, which sounds far more natural than the voice built into Windows. It needs a connection; when it is not available the built-in voice takes over on its own, so narration never simply goes silent."
    >
      <div className="surface">
        <SwitchRow
          title="Use the Vazuzevu AI voice"
          subtitle="Turn off to always use your computer's built-in voice."
          checked={useServerVoice}
          onChange={(isOn) => change({ useServerVoice: isOn })}
        />
      </div>
      {useServerVoice && (
        <>
          <Voices chosen={voice} onChoose={(voice) => change({ voice })} />
          <Action kind="secondary" className="mt-4" busy={isPlaying && "Playing…"} onClick={preview}>
            <Play size={20} /> Hear it
          </Action>
        </>
      )}
    </SettingsSection>
  );
}

const SAMPLE = "Hello — I'm Zorby. I'll read your lessons and explainers aloud.";

interface VoicesProps {
  chosen: string | null;
  /** Null uses the server's default voice, even if that changes later. */
  onChoose: (voice: string | null) => void;
}

function Voices({ chosen, onChoose }: VoicesProps) {
  const { data } = useQuery({ queryKey: ["server-voices"], queryFn: fetchServerVoices, staleTime: 0 });
  const { voices = [], defaultVoice = null } = data ?? {};
  return (
    <fieldset className="mt-4">
      <legend className="label mb-2">Voice</legend>
      {!data && <Skeleton className="h-10 w-3/4 rounded-full" />}
      {data && voices.length === 0 && (
        <p className="note">Could not reach the voice list — Vazuzevu will use its default voice.</p>
      )}
      <div className="chips">
        {voices.map((voice) => (
          <ToggleChip
            key={voice}
            isOn={voice === (chosen ?? defaultVoice)}
            onClick={() => onChoose(voice === defaultVoice ? null : voice)}
          >
            {voice.replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase())}
            {voice === defaultVoice && <small>DEFAULT</small>}
          </ToggleChip>
        ))}
      </div>
    </fieldset>
  );
}
