/*
 * Debug pages for language, recording, theme and settings, each built anew.
 */
#pragma once

struct DebugPage;

DebugPage LocalizationCheats();
DebugPage RecordingCheats();
DebugPage ThemePage();
DebugPage UICheats();
