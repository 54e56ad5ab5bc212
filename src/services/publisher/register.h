/*
 * Lets callers register the publisher knowing Registry only by name.
 */
#pragma once

class Registry;

void RegisterPublisher(Registry& registry);
