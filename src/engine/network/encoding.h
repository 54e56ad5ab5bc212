// Forms in which servers and saves expect text and bytes.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/core/clock.h"

std::string HmacSha256(std::string_view key, std::string_view message);  // 32 bytes
std::string Hex(std::string_view bytes);                                 // in lower case
std::string Sha256OfFile(const std::filesystem::path& file);             // in hex; empty where it cannot be read

std::string Base64(std::string_view bytes);
std::string Base64Url(std::string_view bytes);  // with - and _, without the closing =
std::optional<std::string> FromBase64(std::string_view text);

// Text as one part of a path or one value of a query. A space becomes %20, in forms a plus sign.
std::string EscapeUrl(std::string_view text);
std::string EscapeForm(std::string_view text);

std::string GZip(std::string_view text);
// Nothing for what is damaged, or longer than anybody would send.
std::optional<std::string> FromGZip(std::string_view bytes, std::size_t longest = 64 << 20);

// An id of 26 characters that nobody else makes; ids of later milliseconds sort behind earlier ones.
std::string NewUlid(DateTime now);
