/*
 * Checks hashes and encodings against fixed results, and the decoders also against broken input
 * and limits. What GZip and Base64 make is read back by their counterparts.
 */
#include "engine/network/encoding.h"

#include <gtest/gtest.h>

TEST(Encoding, SignsAsPublished) {
    EXPECT_EQ(Hex(HmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(Hex(HmacSha256("", "")), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
}

TEST(Encoding, Base64) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF\xFE", "+//+"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Base64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    EXPECT_EQ(Base64Url("\xFB\xFF"), "-_8");
    // The first three and the line break fail the tests of length or padding; only the last, with
    // its *, gets as far as the decoder.
    for (const char* broken : {"Zg=", "Z===", "Zm9", "Zm9v\n", "Zm9*"})
        EXPECT_EQ(FromBase64(broken), std::nullopt) << broken;
}

TEST(Encoding, Escapes) {
    EXPECT_EQ(EscapeUrl("a b/c?d=é~"), "a%20b%2Fc%3Fd%3D%C3%A9~");
    EXPECT_EQ(EscapeForm(" a+b c "), "+a%2Bb+c+");
    EXPECT_EQ(EscapePath("/a b/c?d"), "/a%20b/c%3Fd");
}

TEST(Encoding, GZipComesBackWhole) {
    std::string text;
    // Gives 88,890 characters, more than FromGZip unpacks in one round, so its loop is tested too.
    for (int i = 0; i < 20000; ++i) text += std::to_string(i);
    const std::string packed = GZip(text);
    EXPECT_LT(packed.size(), text.size() / 2);
    EXPECT_EQ(FromGZip(packed), text);
    EXPECT_EQ(FromGZip(GZip("")), "");
    EXPECT_EQ(FromGZip(packed.substr(0, packed.size() / 2)), std::nullopt);
    EXPECT_EQ(FromGZip("no gzip"), std::nullopt);
    // The limit itself is still allowed; one byte less is not.
    EXPECT_EQ(FromGZip(packed, text.size()), text);
    EXPECT_EQ(FromGZip(packed, text.size() - 1), std::nullopt);
}

TEST(Encoding, UlidsSortByTime) {
    const DateTime time{std::chrono::milliseconds(1469922850259)};
    const std::string id = NewUlid(time);
    EXPECT_EQ(id.size(), 26u);
    EXPECT_EQ(id.substr(0, 10), "01ARZ3NDEK");
    // Within one millisecond only the random part differs.
    EXPECT_NE(id, NewUlid(time));
    EXPECT_LT(id, NewUlid(time + std::chrono::milliseconds(1)));
    EXPECT_EQ(NewUlid(FromTicks(0)).substr(0, 10), "0000000000");
}
