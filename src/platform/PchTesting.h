// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "platform/core/Errors.h"
#include "platform/testing/TestClient.h"
