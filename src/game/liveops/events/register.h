#pragma once

class Registry;

void RegisterEvents(Registry& registry);
void RegisterEventViews(Registry& registry);  // a part of it
