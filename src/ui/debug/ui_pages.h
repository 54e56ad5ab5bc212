#pragma once

struct DebugPage;

DebugPage LocalizationPage();
DebugPage RecordingPage();
DebugPage ThemePage();
DebugPage UiPage();
