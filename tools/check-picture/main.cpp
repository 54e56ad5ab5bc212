// check-picture PICTURE PLACES
// Looks whether a picture of the game shows what it should. PLACES is a text with a place a line: the middle of a
// square counted from the top left, its size in pixels, its mean colour, and what is there:
//
//     540 1780 40 #F6C445 the coin in the purse

#include "base/core/error.h"
#include "base/math/math.h"
#include "base/text/text.h"
#include "image.h"

#include <fmt/format.h>

#include <fstream>
#include <sstream>

namespace {

constexpr float Tolerance = 0.1f;  // of each colour; small changes of the art pass, another thing does not

Color MeanColor(const Image& image, int x, int y, int size) {
    const int left = x - size / 2, top = y - size / 2;
    if (size < 1 || left < 0 || top < 0 || left + size > image.Width || top + size > image.Height) {
        Fail<OutOfRange>("the picture has only {} x {} pixels", image.Width, image.Height);
    }
    Color sum{0, 0, 0, 0};
    for (int row = top; row < top + size; ++row) {
        for (int column = left; column < left + size; ++column) {
            const std::uint8_t* pixel = image.At(column, row);
            sum = sum + Color{pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
        }
    }
    return sum * (1.0f / static_cast<float>(size * size));
}

bool AreAlike(Color a, Color b) {
    const auto isNear = [](float x, float y) { return std::abs(x - y) <= Tolerance; };
    return isNear(a.R, b.R) && isNear(a.G, b.G) && isNear(a.B, b.B) && isNear(a.A, b.A);
}

int Check(const std::filesystem::path& picture, const std::filesystem::path& places) {
    const Image image = ReadPng(picture);
    std::ifstream file(places);
    std::string line;
    int number = 0, checked = 0, wrong = 0;
    while (std::getline(file, line)) {
        ++number;
        if (line.empty() || line.starts_with('#')) continue;

        int x = 0, y = 0, size = 0;
        std::string colorText, what;
        std::istringstream words(line);
        words >> x >> y >> size >> colorText >> std::ws;
        std::getline(words, what);
        Color expected;
        if (!words || !FromText(colorText, expected)) {
            Fail("{}:{}: expected x, y, size, colour and what is there", places.string(), number);
        }

        ++checked;
        const Color found = MeanColor(image, x, y, size);
        if (AreAlike(found, expected)) continue;
        ++wrong;
        fmt::print("{}:{}: {}: is {}, should be {}\n", places.string(), number, what, ToText(found), colorText);
    }
    if (checked == 0) Fail("{}: names no places", places.string());
    fmt::print("{}: {} of {} places are as they should be\n", picture.string(), checked - wrong, checked);
    return wrong == 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** words) try {
    if (count != 3) Fail("check-picture PICTURE PLACES");
    return Check(words[1], words[2]);
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
}
