/*
 * Declares the start-up hook for no-ads products, views and debug pages.
 */
#pragma once

class Registry;

void RegisterNoAds(Registry& registry);
