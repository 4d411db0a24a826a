// Precompiled header with the includes that many files of this module share.
#pragma once

#include "base/CompositeFormat.h"
#include "base/Observable.h"
#include "platform/core/Root.h"
