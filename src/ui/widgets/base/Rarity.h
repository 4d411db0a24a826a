#pragma once

#include "base/Fields.h"

namespace ui {

/// How rare something is. The game config stores it as a number. Style sheets support the first
/// five, as "--t1" to "--t5".
enum class Rarity : int32_t { Unspecified, T1, T2, T3, T4, T5, T6, T7, T8, T9 };
ENUM_NAMES(Rarity, Unspecified, T1, T2, T3, T4, T5, T6, T7, T8, T9)

}  // namespace ui
