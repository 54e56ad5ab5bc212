// What the libraries of the game precompile on top of common_headers.h. Most of their files include these headers, and
// they rarely change. Precompiling them halves the time that a file takes. A file still includes what it uses.
#pragma once

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "base/tasks/task.h"
#include "ecs/contexts.h"
#include "ecs/reactive.h"
#include "engine/scene/object.h"
#include "engine/tween/tween.h"
#include "ui/views/ui_view.h"
