// Precompiled header of this module's tests.
#pragma once

#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InterfaceTesting.h"
