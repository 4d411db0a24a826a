// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InterfaceTesting.h"
