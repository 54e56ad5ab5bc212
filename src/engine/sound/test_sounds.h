// Test sounds with a constant sample value, so that the output level shows which sounds play and how loudly.
#pragma once

#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "engine/sound/wav_writer.h"

namespace test_sounds {

inline constexpr int Rate = 44100;

inline void Write(const std::filesystem::path& wav, int value) {
    WavWriter(wav, Rate).Write(std::vector(Rate, static_cast<std::int16_t>(value)));  // half a second in stereo
}

inline std::vector<std::int16_t> ReadSamples(const std::filesystem::path& wav) {
    std::ifstream file(wav, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(file)), {});
    std::vector<std::int16_t> left;
    for (std::size_t at = 44; at + 4 <= bytes.size(); at += 4) {
        left.push_back(static_cast<std::int16_t>(static_cast<unsigned char>(bytes[at]) | bytes[at + 1] << 8));
    }
    return left;
}

// The sample in the middle of each tenth of a second, divided by 1000 and rounded.
inline std::vector<int> ReadLevels(const std::filesystem::path& wav) {
    const auto samples = ReadSamples(wav);
    std::vector<int> levels;
    for (std::size_t at = Rate / 20; at < samples.size(); at += Rate / 10) {
        levels.push_back(static_cast<int>(std::lround(samples[at] / 1000.0)));
    }
    return levels;
}

}  // namespace test_sounds
