// The precompiled header of this module's tests: headers that many of them include.
#pragma once

#include <gtest/gtest.h>

#include "platform/testing/TestClient.h"
