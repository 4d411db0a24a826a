// Precompiled header with the includes that many files of this module need.
#pragma once

#include "base/Observable.h"
#include "engine/core/Node.h"
#include "engine/core/Routine.h"
