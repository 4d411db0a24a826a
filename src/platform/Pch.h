// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/Config.h"
#include "platform/core/Logger.h"
