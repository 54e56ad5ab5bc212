#pragma once

struct DebugPage;

// The debug page "Web requests": requests to the development server and to a host that does not exist, each of which is
// tried again until it succeeds or has failed six times. The log tells each try.
DebugPage RetrySample();
