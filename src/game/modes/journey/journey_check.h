// The content check of the journey: whether every day can be finished, every star earned and every restaurant bought.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class Problems;

void CheckJourney(const std::string& file, const std::function<bool(std::string_view)>& hasPicture,
                  const std::function<bool(std::string_view)>& hasText, Problems& problems);
