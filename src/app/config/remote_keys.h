// What is known of the remote keys beyond their types: content/config/RemoteKeys.json.
#pragma once

#include <string>
#include <vector>

struct RemoteKeys {
    std::vector<std::string> Amounts;        // prices, rewards and the like: values below zero are refused
    std::vector<std::string> Durations;      // of a round, of what was paid for: zero is refused, too
    std::vector<std::string> WithoutEffect;  // nothing reads them; --print-config tells so
};

template <class F>
void Fields(F& f, RemoteKeys& k) {
    f("Amounts", k.Amounts);
    f("Durations", k.Durations);
    f("WithoutEffect", k.WithoutEffect);
}
