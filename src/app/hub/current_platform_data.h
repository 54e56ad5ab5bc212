// Facts about the build that is running. The desktop stands in for an Android phone.
#pragma once

struct CurrentPlatformData {
    bool IsEditor = false;
    bool IsAndroid = true;
    bool IsIos = false;
#ifdef NDEBUG
    bool IsDevelopmentBuild = false;
#else
    bool IsDevelopmentBuild = true;
#endif

    // Whether the services are used for testing and not by real players.
    bool IsSandbox() const { return IsEditor || IsDevelopmentBuild; }
};
