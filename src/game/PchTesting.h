// Precompiled header with headers that many tests of this module include.
#pragma once

#include <gtest/gtest.h>

#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "missions/state/MapWithState.h"
#include "ui/foundation/screens/ScreenManager.h"
