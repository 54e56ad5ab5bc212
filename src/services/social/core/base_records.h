// What all requests of the social layer share. The server reads and writes the records of this layer too, so the names
// and types in their field lists are fixed.
#pragma once

#include <cstdint>
#include <string>

#include "services/publisher/base_data.h"

namespace social {

// Post fills it.
struct SocialBaseData : BaseData {
    std::int64_t RequestId = 0;  // Unix milliseconds
};
template <class F>
void Fields(F& f, SocialBaseData& r) {
    Fields(f, static_cast<BaseData&>(r));
    f("request_id", r.RequestId);
}

// The body that comes with an HTTP error status, in every area.
struct TournamentErrorResponse {
    std::int64_t ErrorCode = 0;
    std::string Message;
};
template <class F>
void Fields(F& f, TournamentErrorResponse& r) {
    f("error_code", r.ErrorCode);
    f("msg", r.Message);
}

}  // namespace social
