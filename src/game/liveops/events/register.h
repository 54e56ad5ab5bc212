#pragma once

class Registry;

void RegisterEvents(Registry& registry);
