// The mark that a wrong tap leaves. A section of content/config/Trovara.json.
#pragma once

#include "base/records/asset_ref.h"

class Object;

struct WrongTapsConfig {
    AssetRef<Object> DefaultWrongTapViewRef;
};

template <class F>
void Fields(F& f, WrongTapsConfig& c) {
    f("DefaultWrongTapViewRef", c.DefaultWrongTapViewRef).Under("Wrong Tap");
}
