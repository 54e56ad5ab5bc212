// Writes 16-bit stereo sound into a WAV file.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>

class WavWriter {
public:
    WavWriter(const std::filesystem::path& path, int rate);
    ~WavWriter();

    void Write(std::span<const std::int16_t> samples);

private:
    void WriteHeader();

    std::ofstream file;
    int rate;
    std::uint32_t size = 0;
};
