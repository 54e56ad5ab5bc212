// What is known of the remote keys beyond their types: content/config/RemoteKeys.json.
#pragma once

#include <string>
#include <vector>

struct RemoteKeys {
    std::vector<std::string> Amounts;        // prices, rewards, times and the like: values below zero are refused
    std::vector<std::string> WithoutEffect;  // nothing reads them; --print-config tells so
};

template <class F>
void Fields(F& f, RemoteKeys& k) {
    f("Amounts", k.Amounts);
    f("WithoutEffect", k.WithoutEffect);
}
