// Streams an Ogg Vorbis file in stereo to a mixer source, keeping a few buffers queued ahead.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <thread>
#include <vector>

struct OggVorbis_File;

class SoundStream {
public:
    // Throws when the file cannot be played. The mixer is used only from the first Feed on.
    SoundStream(const std::filesystem::path& file, unsigned mixerSource);
    ~SoundStream();

    // Starts or continues playback and decodes only one piece ahead, so that a sound begins at once and no frame
    // decodes much. Call it in each frame. True if there is room for more.
    bool Feed();
    void FeedFromThread();  // feeds from a background thread, so that music continues while a map loads

    // Starts at one of the places that the comment SECTIONS of the file lists in seconds, counted round.
    void BeginAtSection(int section);
    void SetLoops(bool value) { loops = value; }
    bool HasEnded() const { return ended; }

private:
    void ReadNextPiece();
    bool FillPiece(std::size_t size);

    std::unique_ptr<OggVorbis_File, void (*)(OggVorbis_File*)> file;
    int rate = 0;
    unsigned mixerSource;
    unsigned buffers[16] = {};
    std::vector<unsigned> freeBuffers;
    std::vector<std::int16_t> piece;  // the samples decoded last; kept to reuse its memory
    std::atomic<bool> loops = false, ended = false;
    std::jthread feeder;
};
