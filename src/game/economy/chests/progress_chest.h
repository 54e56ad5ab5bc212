// The progress chest, which fills as items are found.
#pragma once

// Whether opening the chest costs a rewarded video, as ProgressChestClaimRvVersion decides. Call it only when the chest
// is opened, because it records the time of the opening.
bool IsChestOpenedWithVideo();
