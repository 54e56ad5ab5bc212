#pragma once

class Registry;

void RegisterCurrencies(Registry& registry);
