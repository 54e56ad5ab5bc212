/*
 * Turns bytes into digests, text encodings, gzip data and ids, using OpenSSL and zlib. The
 * functions share no state and carry binary data in strings whose size counts, so zero bytes are
 * allowed. Some build on others: file hashes and GUIDs go through Hex, and the form and path
 * escapes rewrite the result of EscapeUrl. The decoders return nullopt for bad input, whereas GZip
 * and the id makers call Fail when the library cannot serve them.
 */
#include "engine/network/encoding.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <bit>
#include <fstream>
#include <memory>
#include <vector>

#include "base/core/error.h"
#include "base/text/text.h"

namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

constexpr int GZipWindow = 15 + 16;  // the largest window; + 16 selects the gzip format

}  // namespace

std::string HmacSha256(std::string_view key, std::string_view message) {
    std::string digest(32, '\0');
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(message), message.size(),
         reinterpret_cast<unsigned char*>(digest.data()), nullptr);
    return digest;
}

std::string Hex(std::string_view bytes) {
    std::string text;
    for (const unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
    return text;
}

std::string Sha256(std::string_view bytes) {
    std::string digest(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_sha256(),
               nullptr);
    return digest;
}

std::string Sha256OfFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return {};
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> hash(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    EVP_DigestInit_ex(hash.get(), EVP_sha256(), nullptr);
    std::vector<char> part(1 << 16);
    // The last read usually falls short and ends the loop, but gcount still tells how much of the
    // buffer is new, so those bytes are hashed too.
    while (stream) {
        stream.read(part.data(), static_cast<std::streamsize>(part.size()));
        EVP_DigestUpdate(hash.get(), part.data(), static_cast<std::size_t>(stream.gcount()));
    }
    // Reaching the end also sets the fail bit, so only the bad bit tells of a read error.
    if (stream.bad()) return {};
    std::string digest(32, '\0');
    EVP_DigestFinal_ex(hash.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
    return Hex(digest);
}

std::string Base64(std::string_view bytes) {
    // EVP_EncodeBlock also writes a terminating zero, hence the + 1. Two bytes need (2 + 2) / 3 *
    // 4 + 1 = 5 characters, and the returned length, 4, cuts off the zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(static_cast<std::size_t>(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Bytes(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::string Base64Url(std::string_view bytes) {
    std::string text = Base64(bytes);
    text.erase(text.find_last_not_of('=') + 1);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    // Counts from the first = to the end: 2 for "Zg==", 3 and thus refused for "Z===", 0 if there
    // is none.
    const std::size_t padding = text.size() - std::min(text.find('='), text.size());
    if (text.size() % 4 != 0 || padding > 2) return {};

    std::string bytes(text.size() / 4 * 3, '\0');
    const int size =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), Bytes(text), static_cast<int>(text.size()));
    // EVP_DecodeBlock returns -1 for a wrong character, and a smaller size if it skipped white
    // space at the ends. It decodes padding as zero bytes, so "Zg==" gives 3 bytes, of which the
    // resize keeps 1.
    if (size != static_cast<int>(bytes.size())) return {};
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string EscapeUrl(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                             std::string_view("-._~").find(c) != std::string_view::npos;
        if (isPlain) {
            escaped += c;
        } else {
            escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
        }
    }
    return escaped;
}

// EscapeUrl has already turned a % in the text into %25 and a + into %2B, so each %20 found here
// is a space, and the + that replaces it stays distinct.
std::string EscapeForm(std::string_view text) { return ReplaceAll(EscapeUrl(text), "%20", "+"); }
std::string EscapePath(std::string_view path) { return ReplaceAll(EscapeUrl(path), "%2F", "/"); }

std::string GZip(std::string_view text) {
    z_stream stream = {};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        Fail("gzip: {}", stream.msg ? stream.msg : "does not start");
    }
    std::string bytes(deflateBound(&stream, text.size()), '\0');
    stream.next_in = const_cast<Bytef*>(Bytes(text));
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(bytes.data());
    stream.avail_out = static_cast<uInt>(bytes.size());
    // deflateBound made the buffer large enough for the whole result, so one call with Z_FINISH is
    // enough.
    deflate(&stream, Z_FINISH);
    bytes.resize(stream.total_out);
    deflateEnd(&stream);
    return bytes;
}

std::optional<std::string> FromGZip(std::string_view bytes, std::size_t longest) {
    z_stream stream = {};
    if (inflateInit2(&stream, GZipWindow) != Z_OK) return {};
    stream.next_in = const_cast<Bytef*>(Bytes(bytes));
    stream.avail_in = static_cast<uInt>(bytes.size());

    std::string text;
    std::array<char, 16384> piece;
    int state = Z_OK;
    // The limit is tested after each piece, so the text outgrows it by at most one piece. Input
    // that ends too early makes inflate return Z_BUF_ERROR, which stops the loop without
    // Z_STREAM_END.
    while (state == Z_OK && text.size() <= longest) {
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = piece.size();
        state = inflate(&stream, Z_NO_FLUSH);
        text.append(piece.data(), piece.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || text.size() > longest) return {};
    return text;
}

std::string NewUlid(DateTime now) {
    constexpr std::string_view Digits = "0123456789ABCDEFGHJKMNPQRSTVWXYZ";  // without I, L, O and U
    std::array<unsigned char, 16> random;
    if (RAND_bytes(random.data(), random.size()) != 1) Fail("no random bytes for an id");

    std::string id(26, '0');
    // A clock that was never set may stand before 1970.
    auto milliseconds =
        std::max<std::int64_t>(std::chrono::floor<std::chrono::milliseconds>(now.time_since_epoch()).count(), 0);
    // Writes the time from the last digit to the first: 33 milliseconds end in "11". The fixed
    // width and the ascending order of Digits make a comparison of strings a comparison of times.
    for (int i = 9; i >= 0; --i, milliseconds /= 32) id[static_cast<std::size_t>(i)] = Digits[milliseconds % 32];
    for (std::size_t i = 10; i < id.size(); ++i) id[i] = Digits[random[i - 10] % 32];
    return id;
}

std::string NewGuid() {
    std::array<unsigned char, 16> random;
    if (RAND_bytes(random.data(), random.size()) != 1) Fail("no random bytes for an id");
    random[6] = (random[6] & 0x0F) | 0x40;  // version 4
    random[8] = (random[8] & 0x3F) | 0x80;
    std::string id = Hex({reinterpret_cast<const char*>(random.data()), random.size()});
    // The positions count the dashes already inserted, so they must go in ascending order.
    for (const std::size_t at : {8, 13, 18, 23}) id.insert(at, "-");
    return id;
}

std::string WithoutToken(std::string_view url) {
    std::string rest(url);
    // With the separator in front, a parameter such as "mytoken" does not match. "?token=abc&x=1"
    // becomes "?token=&x=1".
    for (const std::string_view name : {"?token=", "&token="}) {
        const std::size_t at = rest.find(name);
        if (at == std::string::npos) continue;
        const std::size_t value = at + name.size();
        rest.erase(value, std::min(rest.find('&', value), rest.size()) - value);
    }
    return rest;
}

// The length of the well-formed character at the start of the text, or 0.
static std::size_t LetterLength(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) return 1;
    // The leading one bits give the length: 0xC3 has two. A stray continuation byte has one and is
    // refused.
    const auto length = static_cast<std::size_t>(std::countl_one(first));
    if (length < 2 || length > 4 || length > text.size()) return 0;
    char32_t letter = first & (0x7F >> length);
    for (const unsigned char next : text.substr(1, length - 1)) {
        if ((next & 0xC0) != 0x80) return 0;
        letter = letter << 6 | (next & 0x3F);
    }
    constexpr char32_t Smallest[] = {0x80, 0x800, 0x10000};  // a longer form than needed is not allowed
    const bool isSurrogate = letter >= 0xD800 && letter < 0xE000;
    return letter >= Smallest[length - 2] && letter <= 0x10FFFF && !isSurrogate ? length : 0;
}

std::string ValidUtf8(std::string_view bytes) {
    std::string text;
    std::size_t copied = 0;
    for (std::size_t at = 0; at < bytes.size();) {
        if (const std::size_t length = LetterLength(bytes.substr(at))) {
            at += length;
        } else {
            // Copies the good run since the last bad byte, then adds one mark for this byte alone.
            // For a, 0xFF, b this gives "a" and the mark, and the last append adds "b".
            text.append(bytes, copied, at - copied).append("\uFFFD");
            copied = ++at;
        }
    }
    text.append(bytes, copied);
    return text;
}
