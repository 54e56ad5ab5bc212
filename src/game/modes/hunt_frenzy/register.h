#pragma once

class Registry;

void RegisterHuntFrenzy(Registry& registry);
