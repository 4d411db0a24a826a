// The precompiled header of this module. Contains what many of its files include.
#pragma once

#include "economy/brokerage/BrokerageEntry.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
