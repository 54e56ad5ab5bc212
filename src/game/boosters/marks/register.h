/*
 * Declares the startup call that registers the component for booster marks.
 */
#pragma once

class Registry;

void RegisterBoosterMarks(Registry& registry);
