// The map, the zone and the variant that the editor showed last. Its next start opens them again.
#pragma once

class LevelEditor;

void SaveArea(const LevelEditor& editor);
bool LoadLastSavedArea(LevelEditor& editor);  // false if none is saved, or its map no longer has designs of its own
