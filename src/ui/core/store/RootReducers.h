#pragma once

#include <string>
#include <vector>

#include "platform/statestore/Reducers.h"

namespace ui {

struct RootState;

/// Returns the key under which the heroes of a category are stored: the category itself, or
/// "uncategorized" if it is blank.
std::string GetMissionCategory(const std::string& category);

namespace RootReducers {

std::vector<platform::On<RootState>> CreateReducers();

}  // namespace RootReducers
}  // namespace ui
