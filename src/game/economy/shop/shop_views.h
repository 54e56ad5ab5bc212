// All that sells.
#pragma once

class Interface;

void AddShopViews(Interface& interface);
