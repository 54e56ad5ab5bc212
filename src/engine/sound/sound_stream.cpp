/*
 * Decodes an Ogg Vorbis file piece by piece into a ring of OpenAL buffers. Each Feed takes back
 * the buffers that were played, fills at most one and queues it, and restarts the source if it has
 * run dry. Either the game calls Feed in each frame or FeedFromThread repeats it in the
 * background. The decoder has no lock, so choose the section before the thread starts.
 */
#include "engine/sound/sound_stream.h"

#include <AL/al.h>
#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <condition_variable>
#include <iterator>
#include <mutex>
#include <sstream>

#include "base/core/error.h"

namespace {

constexpr double PieceSeconds = 0.125;

// Also runs when the constructor throws. The zeroed struct lets ov_clear cope with a file that was
// never opened.
void Close(OggVorbis_File* file) {
    ov_clear(file);
    delete file;
}

}  // namespace

SoundStream::SoundStream(const std::filesystem::path& path, unsigned mixerSource)
    : file(new OggVorbis_File{}, Close), mixerSource(mixerSource) {
    if (ov_fopen(path.c_str(), file.get()) != 0) Fail<Error>("{}: no Ogg Vorbis file", path.string());
    const vorbis_info& info = *ov_info(file.get(), -1);
    if (info.channels != 2) Fail<Error>("{}: is not in stereo", path.string());
    rate = static_cast<int>(info.rate);
}

SoundStream::~SoundStream() {
    // Comes first, because the thread uses the file and the buffers.
    feeder = {};  // waits for the thread
    if (!buffers[0]) return;
    // OpenAL does not delete buffers that are still attached to a source, so it is stopped and
    // emptied before.
    alSourceStop(mixerSource);
    alSourcei(mixerSource, AL_BUFFER, 0);
    alDeleteBuffers(std::size(buffers), buffers);
}

void SoundStream::BeginAtSection(int section) {
    const char* const list = vorbis_comment_query(ov_comment(file.get(), -1), "SECTIONS", 0);
    std::istringstream text(list ? list : "");
    const std::vector<double> starts{std::istream_iterator<double>(text), {}};
    if (!starts.empty()) ov_time_seek(file.get(), starts[static_cast<std::size_t>(section) % starts.size()]);
}

void SoundStream::FeedFromThread() {
    feeder = std::jthread([this](std::stop_token stop) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any pause;
        while (!stop.stop_requested() && !ended) {
            if (Feed()) continue;
            // The condition is never true, so the wait ends after 100 ms or at once when a stop is
            // requested. The mutex serves only this call.
            pause.wait_for(lock, stop, std::chrono::milliseconds(100), [] { return false; });
        }
    });
}

bool SoundStream::Feed() {
    if (!buffers[0]) {
        alGenBuffers(std::size(buffers), buffers);
        freeBuffers.assign(std::begin(buffers), std::end(buffers));
    }
    ALint played = 0;
    alGetSourcei(mixerSource, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) alSourceUnqueueBuffers(mixerSource, 1, &freeBuffers.emplace_back());

    if (!freeBuffers.empty()) ReadNextPiece();
    const bool hasPiece = !freeBuffers.empty() && !piece.empty();
    if (hasPiece) {
        alBufferData(freeBuffers.back(), AL_FORMAT_STEREO16, piece.data(),
                     static_cast<ALsizei>(piece.size() * sizeof(piece[0])), rate);
        alSourceQueueBuffers(mixerSource, 1, &freeBuffers.back());
        freeBuffers.pop_back();
    }

    ALint state = 0;
    alGetSourcei(mixerSource, AL_SOURCE_STATE, &state);
    // All 16 are free only if nothing is queued and no new piece was read, so the sound is over.
    if (freeBuffers.size() == std::size(buffers)) {
        ended = true;
    } else if (state != AL_PLAYING) {
        alSourcePlay(mixerSource);  // at the start, and after a buffer underrun
        alGetSourcei(mixerSource, AL_SOURCE_STATE, &state);
    }
    // A source does not start while its device is gone. It would take pieces as fast as they are decoded.
    return hasPiece && !freeBuffers.empty() && state == AL_PLAYING;
}

void SoundStream::ReadNextPiece() {
    // Rounds down before doubling, so that left and right stay paired: 44100 * 0.125 gives 5512
    // moments, or 11024 samples.
    const auto size = static_cast<std::size_t>(rate * PieceSeconds) * 2;
    piece.clear();
    // A loop restarts within the same buffer, so that there is no gap.
    std::size_t before = size;
    // Stops when a restart has added nothing, or a file without samples would loop forever: its
    // size of 0 differs from the full size once, then equals before.
    while (!FillPiece(size) && loops && piece.size() != before) {
        before = piece.size();
        ov_pcm_seek(file.get(), 0);
    }
}

// False when the file ended before the piece was full.
bool SoundStream::FillPiece(std::size_t size) {
    std::size_t count = piece.size();
    piece.resize(size);
    while (count < size) {
        const long bytes = ov_read(file.get(), reinterpret_cast<char*>(piece.data() + count),
                                   static_cast<int>((size - count) * sizeof(piece[0])), 0, 2, 1, nullptr);
        if (bytes == OV_HOLE) continue;  // skip corrupt data
        if (bytes <= 0) break;
        count += static_cast<std::size_t>(bytes) / sizeof(piece[0]);
    }
    piece.resize(count);
    return count == size;
}
