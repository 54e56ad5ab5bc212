/*
 * Makes BoosterMarks available to templates under that same name.
 */
#include "game/boosters/marks/register.h"

#include "app/startup/registry.h"
#include "game/boosters/marks/booster_marks.h"

void RegisterBoosterMarks(Registry& registry) { registry.AddThing<BoosterMarks>("BoosterMarks"); }
