// Tutorials for the features that have one.
#pragma once

struct TutorialData;

// Whether it was played before is for the caller to ask: saved::TutorialDone.
void StartTutorial(const TutorialData& tutorial);
bool IsTutorialActive(const TutorialData& tutorial);

// It says something now. In between it only watches, and the player plays as usual.
bool IsTutorialSpeaking();
