// Precompiled headers: those that many tests of this library include.
#pragma once

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "platform/core/Errors.h"
#include "platform/testing/TestClient.h"
