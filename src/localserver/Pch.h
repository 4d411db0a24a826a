// The precompiled header: headers that many files of this module include.
#pragma once

#include "base/Task.h"
