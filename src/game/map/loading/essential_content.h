// The content without which no map can be played. Other mistakes in the content are reported, and the game goes on.
#pragma once

class Problems;

// Reports what is missing, and returns whether all is there. Templates and configurations must have been read.
bool CheckEssentialContent(Problems& problems);
