#pragma once

#include <string>
#include <vector>

#include "platform/statestore/Reducers.h"

namespace ui {

struct RootState;

/// The one under which a category's heroes are kept: itself, or "uncategorized" for a blank one.
std::string GetMissionCategory(const std::string& category);

namespace RootReducers {

std::vector<platform::On<RootState>> CreateReducers();

}  // namespace RootReducers
}  // namespace ui
