// Lets features start and query their tutorials.
#pragma once

struct TutorialData;

// The caller must check saved::TutorialDone to see whether it was played before.
void StartTutorial(const TutorialData& tutorial);
bool IsTutorialActive(const TutorialData& tutorial);

// Whether a tutorial is showing a text right now. Between texts the player plays as usual.
bool IsTutorialSpeaking();
