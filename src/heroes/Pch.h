// Precompiled header with the includes that many files of this module share.
#pragma once

#include "heroes/roster/ICharacter.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/core/Root.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/characters/common/characters.pb.h"
