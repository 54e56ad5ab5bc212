/*
 * Registers a component that plays its clip when its object is enabled and stops it when disabled.
 * The component checks the Muted record on enabling and also listens for it, so muting silences a
 * sound that already plays. An object enabled while muted stays silent until it is next enabled
 * without the mute.
 */
#include "ui/sound/muteable_audio_source_view.h"

#include "base/records/fields.h"
#include "ecs/contexts.h"
#include "ecs/subscriptions.h"
#include "engine/scene/object.h"
#include "engine/scene/templates.h"
#include "engine/sound/audio.h"
#include "ui/sound/sound_records.h"

namespace {

struct AudioSourceSettings {
    std::string Clip;
    float Volume = 1;
    bool Loops = false;
};
template <class F>
void Fields(F& f, AudioSourceSettings& s) {
    f("Clip", s.Clip);
    f("Volume", s.Volume);
    f("Loops", s.Loops);
}

class MuteableAudioSourceView : public Component {
public:
    explicit MuteableAudioSourceView(const AudioSourceSettings& settings) {
        // The clip is looked up once, so Audio must exist before the object is built.
        source.Clip = The<Audio>().Find(settings.Clip);
        source.Volume = settings.Volume;
        source.Loops = settings.Loops;
    }

    void OnCreated() override {
        listeners.On<Added<Muted>>(The<AudioContext>(), [this] { source.Stop(); });
    }
    void OnEnabled() override {
        if (!The<AudioContext>().Has<Muted>()) source.Play();
    }
    void OnDisabled() override { source.Stop(); }

private:
    AudioSource source;
    // Declared after source, so it is destroyed first and its callback cannot outlive the source
    // it stops.
    Subscriptions listeners;
};

}  // namespace

void AddMuteableAudioSourceView(Templates& templates) {
    templates.AddClass<AudioSourceSettings>("MuteableAudioSourceView",
                                            [](Object& to, const auto& s) { to.Add<MuteableAudioSourceView>(s); });
}
