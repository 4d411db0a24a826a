// Precompiled header with the includes that many files of this module share.
#pragma once

#include "base/FP.h"
#include "base/Operators.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
