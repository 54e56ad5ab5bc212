// Sounds by name ("button-down"), and the sources that play them:
//
//     AudioSource source;
//     source.PlayOnce(The<Audio>().Find("find-1"), 0.5f);
//
// A source plays its own clip and any number of overlapping one-shots. Its fields apply to all of them, and changes
// take effect at the end of the frame.
#pragma once

#include <filesystem>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

struct AudioClip;

struct AudioSource {
    const AudioClip* Clip = nullptr;
    float Volume = 1, Pitch = 1;
    bool Loops = false, Muted = false;
    int Section = 0;  // where Play begins in a streamed clip that has sections

    AudioSource() = default;
    ~AudioSource() { Stop(); }
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    void Play();  // its clip, from the beginning
    void PlayOnce(const AudioClip* clip, float volume = 1);
    void Stop();  // the clip and all one-shots
    bool IsPlaying() const;
};

class Audio {
public:
    // Speakers plays in real time. Frames mixes exactly each frame's duration without a device, so a run is the same on
    // every machine. Speakers falls back to Frames if there is no sound device.
    //
    // The speakers open in the background, because a driver may wait forever for a sound server. The game is silent
    // until then. When there are none, or they are lost, as when headphones are switched off or the sound server starts
    // again, the game looks for others until some open.
    enum class Output { Speakers, Frames };

    Audio(std::filesystem::path folder, Output output);
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;

    // NAME.wav is loaded at first use; NAME.ogg is streamed. A missing or broken sound is reported once and returns
    // null, which sources play as silence.
    const AudioClip* Find(std::string_view name);

    // Call at the end of each frame with its duration in real seconds.
    void Update(float seconds);

    double Time() const;  // the audio clock in seconds; it stops while paused

    // Pauses all sounds until Resume.
    void Pause();
    void Resume();

    // Restarts the sound device with the same settings. Playing sounds continue.
    void Reset();

    // Records all further output of the Frames mode into a WAV file.
    void Record(const std::filesystem::path& file);

private:
    static constexpr double Never = std::numeric_limits<double>::infinity();

    friend struct AudioSource;
    struct Voice;
    struct Device;

    void Start(const AudioSource& source, const AudioClip* clip, float volume, bool once);
    void ReplaceDevice();

    std::filesystem::path folder;
    Output output;
    std::unique_ptr<Device> device;
    std::map<std::string, std::unique_ptr<AudioClip>, std::less<>> clips;
    std::vector<std::unique_ptr<Voice>> voices;
    std::set<const AudioSource*> awaiting;  // their clips begin when the device has opened
    double framesTime = 0;                  // includes silent frames, which are not mixed
    double openedAt = 0;                    // in the frames' time
    double replacesAt = Never;              // in the frames' time: the next attempt to find speakers
    bool isPaused = false;
};
