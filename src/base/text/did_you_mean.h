#pragma once

#include <string>
#include <string_view>
#include <vector>

// Returns a suggestion like ", did you mean 'quiet'?", or an empty string if no known name is similar.
std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known);
