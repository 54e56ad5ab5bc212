/*
 * Checks that the camera and collectable view templates, at least one world and the default
 * progression are there, and gathers the gaps into the problems list instead of stopping at the
 * first.
 */
#include "game/map/loading/essential_content.h"

#include "app/config/config.h"
#include "base/records/problems.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/collectables_config.h"
#include "game/model/progression/progression_service.h"

bool CheckEssentialContent(Problems& problems) {
    bool isComplete = true;
    // One failed check makes the result false for good, but the later checks still run and report
    // theirs.
    const auto require = [&](bool isThere, const std::string& file, std::string_view mistake) {
        if (isThere) return;
        problems.Add(file, 0, "{}", mistake);
        isComplete = false;
    };
    // A missing template and one without the component fail the same test, hence the wording of
    // the message.
    const auto requireComponent = [&](std::string_view thing, std::string_view component) {
        require(The<Templates>().Facts<void>(thing, component), fmt::format("things/{}.json", thing),
                fmt::format("the template is missing or has no component '{}'", component));
    };
    requireComponent(MapCameraTemplate, "Camera");
    requireComponent(Config<CollectablesConfig>().DefaultCollectableViewTemplate.Key, "CollectableView");
    require(!Config<TrovaraConfig>().Worlds.empty(), "config/Trovara.json", "Worlds is empty");
    require(ProgressionOf(ProgressionType::Default), "config/TrovaraProgression.json",
            "ProgressionsData has no default progression");
    return isComplete;
}
