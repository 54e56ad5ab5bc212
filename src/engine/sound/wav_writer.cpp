/*
 * Writes a provisional header, appends samples while counting their bytes, and rewrites the header
 * at the end. The sizes in the file are therefore right only after the writer is destroyed.
 */
#include "engine/sound/wav_writer.h"

#include "base/core/error.h"

WavWriter::WavWriter(const std::filesystem::path& path, int rate) : file(path, std::ios::binary), rate(rate) {
    if (!file) Fail<Error>("{}: cannot be written", path.string());
    WriteHeader();
}

WavWriter::~WavWriter() {
    file.seekp(0);
    WriteHeader();  // now the size is known
}

void WavWriter::Write(std::span<const std::int16_t> samples) {
    file.write(reinterpret_cast<const char*>(samples.data()), static_cast<std::streamsize>(samples.size_bytes()));
    size += static_cast<std::uint32_t>(samples.size_bytes());
}

void WavWriter::WriteHeader() {
    struct Header {
        char Riff[4] = {'R', 'I', 'F', 'F'};
        std::uint32_t Rest = 0;
        char Kind[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        std::uint32_t FormatSize = 16;
        std::uint16_t Format = 1, Channels = 2;
        std::uint32_t Rate = 0, BytesPerSecond = 0;
        std::uint16_t BytesPerMoment = 4, Bits = 16;
        char Data[4] = {'d', 'a', 't', 'a'};
        std::uint32_t Size = 0;
    };
    // The struct is written as raw bytes, so it must have no padding.
    static_assert(sizeof(Header) == 44);

    const auto perSecond = static_cast<std::uint32_t>(rate);
    // Rest leaves out the first 8 of the 44 bytes: 88200 bytes of samples give 88236. A moment
    // takes 4 bytes, two channels of 2.
    const Header header{.Rest = 36 + size, .Rate = perSecond, .BytesPerSecond = perSecond * 4, .Size = size};
    file.write(reinterpret_cast<const char*>(&header), sizeof(header));
}
