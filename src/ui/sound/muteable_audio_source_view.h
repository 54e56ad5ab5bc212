// Lets a thing of the world play a sound whenever it is switched on. Muting stops it, and unmuting does not restart it:
//
//   "MuteableAudioSourceView": {"Clip": "fountain", "Loops": true}
#pragma once

class Templates;

void AddMuteableAudioSourceView(Templates& templates);
