// Sounds by name ("button-down"), and the sources that play them:
//
//     AudioSource source;
//     source.PlayOnce(The<Audio>().Find("find-1"), 0.5f);
//
// A source plays a clip of its own and any number of one-shots, which never cut each other off. Its fields hold for all
// of these, and changes are heard from the end of the frame on.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct AudioClip;

struct AudioSource {
    const AudioClip* Clip = nullptr;
    float Volume = 1, Pitch = 1;
    bool Loops = false, Muted = false;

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
    // Speakers play in real time. Frames mix as much sound as the frames last, for nobody's ears: the same run is then
    // the same on every machine. Without a sound device, speakers become frames.
    enum class Output { Speakers, Frames };

    Audio(std::filesystem::path folder, Output output);
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;

    // NAME.wav is loaded at first use, NAME.ogg streamed while it plays. A missing or broken sound is reported once; it
    // is null, and sources play null as silence.
    const AudioClip* Find(std::string_view name);

    // The last step of a frame that took so many real seconds.
    void Update(float seconds);

    double Time() const;  // seconds, by the clock that sounds follow; it stands while they are paused

    // Everything stands still until it is resumed.
    void Pause();
    void Resume();

    // Writes what frames mix into a WAV file, until the end.
    void Record(const std::filesystem::path& file);

private:
    friend struct AudioSource;
    struct Voice;
    struct Device;

    void Start(const AudioSource& source, const AudioClip* clip, float volume, bool once);

    std::filesystem::path folder;
    std::unique_ptr<Device> device;
    std::map<std::string, std::unique_ptr<AudioClip>, std::less<>> clips;
    std::vector<std::unique_ptr<Voice>> voices;
    double framesTime = 0;  // silent ones are not mixed, but count
};
