// The claims of an access token, in their order. The development server reads them too.
#pragma once

#include <cstdint>
#include <string>

namespace social {

struct TokenClaims {
    std::string UserId, GameId;
    std::int64_t IssuedAt = 0, ExpiresAt = 0;  // Unix seconds
    std::string SocialId;
};
template <class F>
void Fields(F& f, TokenClaims& r) {
    f("sub", r.UserId);
    f("iss", r.GameId);
    f("iat", r.IssuedAt);
    f("exp", r.ExpiresAt);
    f("social_id", r.SocialId).SkipEmpty();
}

}  // namespace social
