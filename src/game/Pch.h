// Precompiled header with headers that many files of this module include.
#pragma once

#include "base/Stopwatch.h"
#include "base/Text.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "engine/assets/AssetHandle.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "ui/core/store/FightRecords.h"
#include "ui/core/store/RootState.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
