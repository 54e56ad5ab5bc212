// Hashes, encodings and compression for server messages and saves.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/core/clock.h"

std::string HmacSha256(std::string_view key, std::string_view message);  // 32 bytes
std::string Hex(std::string_view bytes);                                 // in lower case
std::string Sha256(std::string_view bytes);                              // 32 bytes
std::string Sha256OfFile(const std::filesystem::path& file);             // in hex; empty where it cannot be read

std::string Base64(std::string_view bytes);
std::string Base64Url(std::string_view bytes);  // uses - and _, and no padding
std::optional<std::string> FromBase64(std::string_view text);

// Percent-encodes a path segment or query value. A space becomes %20 in EscapeUrl and + in EscapeForm.
std::string EscapeUrl(std::string_view text);
std::string EscapeForm(std::string_view text);
std::string EscapePath(std::string_view path);  // keeps its slashes

std::string GZip(std::string_view text);
// Returns nullopt if the data is corrupt or would decompress to more than `longest` bytes.
std::optional<std::string> FromGZip(std::string_view bytes, std::size_t longest = 64 << 20);

// A unique id of 26 characters. Ids sort by their creation time, to the millisecond.
std::string NewUlid(DateTime now);
std::string NewGuid();  // random, whatever the game's seed: 32 hex digits in groups of 8-4-4-4-12

// The address without the value of its "token" parameter, for logs.
std::string WithoutToken(std::string_view url);

// Replaces each byte that is no part of a well-formed character with U+FFFD.
std::string ValidUtf8(std::string_view bytes);
