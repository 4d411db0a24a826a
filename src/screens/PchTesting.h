// Precompiled header: includes what many tests of this module need.
#pragma once

#include <gtest/gtest.h>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/testing/EconomyTest.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
