/*
 * Declares the one function that registers the product records and configuration.
 */
#pragma once

class Registry;

void RegisterProducts(Registry& registry);
