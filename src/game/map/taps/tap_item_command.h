// For scripts: "tap item teddy-bear" and "tap item any" find things with fingers, as a player does.
#pragma once

class Registry;

void AddTapItemCommand(Registry& registry);
