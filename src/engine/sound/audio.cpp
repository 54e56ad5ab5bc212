#include "engine/sound/audio.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL_audio.h>
#include <SDL_error.h>
#include <dlfcn.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <future>
#include <thread>
#include <utility>

#include "base/core/clock.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "engine/sound/sound_stream.h"
#include "engine/sound/wav_writer.h"

namespace {

const Logger logger{"Audio"};

constexpr int FramesRate = 44100;
constexpr double PatienceSeconds = 5;   // before the log says that the device does not answer
constexpr double RetrySeconds = 5;      // between attempts to open one where there is none, or none any more
constexpr std::size_t MostVoices = 64;  // more would be noise, and mixer sources are limited

// Disable HRTF: our sounds are not positional, so it would only distort them.
constexpr ALCint SpeakerSettings[] = {ALC_HRTF_SOFT, ALC_FALSE, 0};

void IgnoreMessage(const char*, int, const char*, int, const char*, ...) {}

// Silences ALSA, which floods the console if there is no sound card. We log one line instead.
void SearchQuietly() {
    if (void* alsa = dlopen("libasound.so.2", RTLD_NOW)) {
        const auto setHandler =
            reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(dlsym(alsa, "snd_lib_error_set_handler"));
        if (setHandler) setHandler(IgnoreMessage);
    }
}

}  // namespace

struct AudioClip {
    std::filesystem::path File;
    bool IsStreamed = false;

    ~AudioClip() { DeleteBuffer(); }

    void Load() const {
        SDL_AudioSpec spec = {};
        Uint8* bytes = nullptr;
        Uint32 size = 0;
        if (!SDL_LoadWAV(File.c_str(), &spec, &bytes, &size)) Fail<Error>("{}: {}", File.string(), SDL_GetError());
        samples.assign(bytes, bytes + size);
        rate = spec.freq;
        SDL_FreeWAV(bytes);
        if (spec.format != AUDIO_S16LSB || spec.channels != 2) {
            Fail<Error>("{}: is not in stereo with 16 bits", File.string());
        }
    }

    // The samples move to the mixer when they are first played, since clips are also loaded before the device opens.
    ALuint Buffer() const {
        if (!buffer) {
            if (samples.empty()) Load();  // the device that had them is gone
            alGenBuffers(1, &buffer);
            alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(samples.size()), rate);
            samples = {};
        }
        return buffer;
    }

    // Call it before the device closes.
    void DeleteBuffer() {
        if (buffer) alDeleteBuffers(1, &buffer);
        buffer = 0;
    }

private:
    mutable std::vector<Uint8> samples;
    mutable ALuint buffer = 0;
    mutable int rate = 0;
};

// An open OpenAL device and its context.
struct Mixer {
    explicit Mixer(Audio::Output output) {
        if (output == Audio::Output::Speakers) OpenSpeakers();
        if (!Context) OpenLoopback();
    }
    ~Mixer() {
        alcDestroyContext(Context);
        alcCloseDevice(Handle);
    }
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    ALCdevice* Handle = nullptr;
    ALCcontext* Context = nullptr;
    bool IsReal = false;

private:
    void OpenSpeakers() {
        SearchQuietly();
        Handle = alcOpenDevice(nullptr);
        if (Handle) Context = alcCreateContext(Handle, SpeakerSettings);
        IsReal = Context != nullptr;
        if (IsReal) return;
        if (Handle) alcCloseDevice(Handle);
    }

    void OpenLoopback() {
        static constexpr ALCint Settings[] = {ALC_FREQUENCY,
                                              FramesRate,
                                              ALC_FORMAT_CHANNELS_SOFT,
                                              ALC_STEREO_SOFT,
                                              ALC_FORMAT_TYPE_SOFT,
                                              ALC_SHORT_SOFT,
                                              ALC_HRTF_SOFT,
                                              ALC_FALSE,
                                              0};
        Handle = alcLoopbackOpenDeviceSOFT(nullptr);
        Context = alcCreateContext(Handle, Settings);
        if (!Context) Fail("the sound mixer does not start");
    }
};

struct Audio::Device {
    explicit Device(Output output) {
        // OpenAL tries its drivers before it opens any device, also a loopback. JACK's client library keeps locks in
        // shared memory: after a process that held one was killed, the next waits for it forever. So JACK is tried only
        // if the player's own ALSOFT_DRIVERS names it. The comma stands for all other drivers.
        const bool isSilent = output == Output::Frames;
        const char* const chosen = std::getenv("ALSOFT_DRIVERS");
        if (isSilent || !chosen || !*chosen) setenv("ALSOFT_DRIVERS", isSilent ? "null" : "-jack,", true);
        // Before the thread starts, because others may read the environment while it runs.
        setenv("ALSOFT_LOGLEVEL", "0", false);

        std::packaged_task<std::unique_ptr<Mixer>()> open([output] { return std::make_unique<Mixer>(output); });
        opening = open.get_future();
        if (isSilent) {
            open();
            TakeOpened();
        } else {
            std::thread(std::move(open)).detach();
        }
    }
    ~Device() {
        // The process must not end while a driver starts, but it does not wait for one that hangs. A device that nobody
        // has taken would be closed by its thread, perhaps after the process has begun to end.
        if (opening.valid() && opening.wait_for(std::chrono::seconds(1)) == std::future_status::ready) {
            Guarded(logger, "open the sound device", [this] { mixer = opening.get(); });
        }
        if (mixer) alcMakeContextCurrent(nullptr);
    }

    bool IsOpen() const { return mixer != nullptr; }
    bool IsReal() const { return mixer && mixer->IsReal; }

    // Whether the headphones were switched off, or the sound server has ended. Such a device stays silent for good.
    bool IsLost() const {
        ALCint isConnected = ALC_TRUE;
        if (IsReal()) alcGetIntegerv(mixer->Handle, ALC_CONNECTED, 1, &isConnected);
        return !isConnected;
    }

    // Starts to use the device once it has opened. Returns false until then.
    bool TakeOpened() {
        if (opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
        mixer = opening.get();
        if (!alcMakeContextCurrent(mixer->Context)) Fail("the sound mixer does not start");
        return true;
    }

    void Mix(float seconds) {
        due += seconds * FramesRate;
        const int count = static_cast<int>(due);
        due -= count;
        mixed.resize(static_cast<std::size_t>(count) * 2);
        alcRenderSamplesSOFT(mixer->Handle, mixed.data(), count);
        if (Recording) Recording->Write(mixed);
    }

    double Time() const {
        ALCint64SOFT nanoseconds = 0;
        alcGetInteger64vSOFT(mixer->Handle, ALC_DEVICE_CLOCK_SOFT, 1, &nanoseconds);
        return static_cast<double>(nanoseconds) * 1e-9;
    }

    void SetPaused(bool paused) {
        if (IsReal()) (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(mixer->Handle);
    }

    void Reset() {
        if (IsReal() && !alcResetDeviceSOFT(mixer->Handle, SpeakerSettings)) {
            logger.Warn("the sound device cannot be reset");
        }
    }

    std::unique_ptr<WavWriter> Recording;

private:
    std::future<std::unique_ptr<Mixer>> opening;
    std::unique_ptr<Mixer> mixer;
    double due = 0;  // samples
    std::vector<std::int16_t> mixed;
};

// Owns one of the mixer's limited sources.
struct MixerSource {
    MixerSource() { alGenSources(1, &Id); }
    ~MixerSource() { alDeleteSources(1, &Id); }
    MixerSource(const MixerSource&) = delete;
    MixerSource& operator=(const MixerSource&) = delete;
    operator ALuint() const { return Id; }

    ALuint Id = 0;
};

// One playing clip.
struct Audio::Voice {
    Voice(const AudioSource& source, const AudioClip& clip, float scale, bool once)
        : Source(source), Once(once), scale(scale) {
        if (clip.IsStreamed) {
            stream = std::make_unique<SoundStream>(clip.File, id);
            if (!once) stream->BeginAtSection(source.Section);
        } else {
            alSourcei(id, AL_BUFFER, static_cast<ALint>(clip.Buffer()));
        }
    }

    void FollowSource() {
        const float newGain = Source.Muted ? 0 : std::max(Source.Volume * scale, 0.0f);
        const float newPitch = std::max(Source.Pitch, 0.01f);
        const bool newLoops = Source.Loops && !Once;
        if (newGain != gain) alSourcef(id, AL_GAIN, gain = newGain);
        if (newPitch != pitch) alSourcef(id, AL_PITCH, pitch = newPitch);
        if (newLoops != loops) {
            loops = newLoops;
            if (stream) {
                stream->SetLoops(loops);
            } else {
                alSourcei(id, AL_LOOPING, loops);
            }
        }
    }

    // False when it is over.
    bool Continue(bool inRealTime) {
        const bool isNew = !started;
        started = true;
        if (stream) {
            if (!inRealTime) {
                stream->Feed();
            } else if (isNew) {
                stream->FeedFromThread();
            }
            return !stream->HasEnded();
        }
        if (isNew) {
            alSourcePlay(id);
            return true;
        }
        ALint state = 0;
        alGetSourcei(id, AL_SOURCE_STATE, &state);
        return state == AL_PLAYING;
    }

    const AudioSource& Source;
    const bool Once;  // a one-shot, not the clip of the source

private:
    const float scale;
    const MixerSource id;
    std::unique_ptr<SoundStream> stream;
    float gain = 1, pitch = 1;
    bool loops = false, started = false;
};

Audio::Audio(std::filesystem::path folder, Output output)
    : folder(std::move(folder)), output(output), device(std::make_unique<Device>(output)) {}

Audio::~Audio() = default;

const AudioClip* Audio::Find(std::string_view name) {
    if (const auto known = clips.find(name); known != clips.end()) return known->second.get();

    auto& clip = clips[std::string(name)];
    Guarded(logger, fmt::format("sound '{}'", name), [&] {
        auto found = std::make_unique<AudioClip>();
        found->File = folder / fmt::format("{}.ogg", name);
        found->IsStreamed = std::filesystem::exists(found->File);
        if (found->IsStreamed) {
            SoundStream(found->File, 0);  // report a broken file now rather than when it plays
        } else {
            found->File.replace_extension(".wav");
            found->Load();
        }
        clip = std::move(found);
    });
    return clip.get();
}

void Audio::Start(const AudioSource& source, const AudioClip* clip, float volume, bool once) {
    if (!clip || voices.size() == MostVoices) return;
    if (!device->IsOpen()) {
        if (!once) awaiting.insert(&source);  // a one-shot would come too late
        return;
    }
    Guarded(logger, "play", [&] { voices.push_back(std::make_unique<Voice>(source, *clip, volume, once)); });
}

void Audio::ReplaceDevice() {
    framesTime = std::max(framesTime, Time());
    for (const auto& voice : voices) {
        if (!voice->Once) awaiting.insert(&voice->Source);
    }
    voices.clear();
    for (const auto& [name, clip] : clips) {
        if (clip) clip->DeleteBuffer();
    }
    device.reset();
    device = std::make_unique<Device>(output);
    replacesAt = framesTime + RetrySeconds;
}

void Audio::Update(float seconds) {
    if (device->IsLost()) {
        logger.Info("the sound device is gone: looking for another one");
        ReplaceDevice();
    }
    if (isPaused) return;
    // The first frame after a pause includes the whole pause, so clamp it.
    seconds = std::min(seconds, static_cast<float>(Clock::LargestDelta));
    framesTime += seconds;
    if (device->IsOpen() && framesTime >= replacesAt) ReplaceDevice();
    if (!device->IsOpen()) {
        if (!device->TakeOpened()) {
            if (framesTime >= PatienceSeconds && framesTime - seconds < PatienceSeconds) {
                logger.Info("the sound device does not answer: the game runs silent until it does");
            }
            return;
        }
        openedAt = framesTime;
        if (device->IsReal()) {
            replacesAt = Never;
        } else if (output == Output::Speakers && replacesAt == Never) {
            logger.Info("no sound device: the game runs silent until there is one");
            replacesAt = framesTime + RetrySeconds;
        }
        for (const AudioSource* source : std::exchange(awaiting, {})) Start(*source, source->Clip, 1, false);
    }
    if (voices.empty() && !device->Recording) return;
    std::erase_if(voices, [&](const auto& voice) {
        voice->FollowSource();
        return !voice->Continue(device->IsReal());
    });
    if (!device->IsReal()) device->Mix(seconds);
}

double Audio::Time() const { return device->IsReal() ? openedAt + device->Time() : framesTime; }

void Audio::Pause() {
    isPaused = true;
    device->SetPaused(true);
}

void Audio::Resume() {
    isPaused = false;
    device->SetPaused(false);
}

void Audio::Reset() { device->Reset(); }

void Audio::Record(const std::filesystem::path& file) {
    device->Recording = std::make_unique<WavWriter>(file, FramesRate);
}

void AudioSource::Play() {
    auto& audio = The<Audio>();
    std::erase_if(audio.voices, [this](const auto& voice) { return &voice->Source == this && !voice->Once; });
    audio.Start(*this, Clip, 1, false);
}

void AudioSource::PlayOnce(const AudioClip* clip, float volume) { The<Audio>().Start(*this, clip, volume, true); }

void AudioSource::Stop() {
    if (auto* audio = Maybe<Audio>()) {
        std::erase_if(audio->voices, [this](const auto& voice) { return &voice->Source == this; });
        audio->awaiting.erase(this);
    }
}

bool AudioSource::IsPlaying() const {
    const auto& audio = The<Audio>();
    return audio.awaiting.contains(this) ||
           std::ranges::any_of(audio.voices, [this](const auto& voice) { return &voice->Source == this; });
}
