// The chest that fills while things are found.
#pragma once

// Asked when it is opened, which is remembered: some players open it for a video, each time or more than once a day.
bool IsChestOpenedWithVideo();
