// Precompiled header: includes what many files of this module need.
#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/objectives/ObjectiveWithState.h"
#include "engine/core/Routine.h"
#include "heroes/roster/ICharacter.h"
#include "platform/notifications/PlayerFeed.h"
#include "platform/statestore/Staged.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/UIPosition.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"
