// Precompiled headers: those that many files of this library include.
#pragma once

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/Config.h"
#include "platform/core/Logger.h"
