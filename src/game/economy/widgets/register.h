/*
 * Declares the single call that registers the widgets; Registry is only forward declared.
 */
#pragma once

class Registry;

void RegisterWidgets(Registry& registry);
