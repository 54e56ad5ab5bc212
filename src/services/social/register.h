/*
 * Declares RegisterSocial and forward-declares Registry, so includers need no further header.
 */
#pragma once

class Registry;

void RegisterSocial(Registry& registry);
