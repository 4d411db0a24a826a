#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Curve.h"
#include "engine/math/Math.h"

namespace engine {
class Node;
}

namespace game {

/// Rectangles out of a rectangle, from its top left, with `spacing` between each two.
namespace RectExtensions {

std::vector<engine::Rect> SplitHorizontal(const engine::Rect& rect, int columns, float spacing);
std::vector<engine::Rect> SplitVertical(const engine::Rect& rect, int rows, float spacing);
/// By rows, then columns.
std::vector<std::vector<engine::Rect>> SplitGrid(const engine::Rect& rect, int rows, int columns,
                                                 float spacing);

// These take a strip off the rectangle and return it: all of it where there isn't more.
engine::Rect CutLeft(engine::Rect& rect, float amount);
engine::Rect CutRight(engine::Rect& rect, float amount);
engine::Rect CutTop(engine::Rect& rect, float amount);
engine::Rect CutBottom(engine::Rect& rect, float amount);
/// The strip below the rectangle.
engine::Rect AddBottom(const engine::Rect& rect, float amount);

}  // namespace RectExtensions

/// All 0 for a curve without keys.
namespace AnimationCurveExtensions {

inline float GetStartTime(const engine::Curve& curve) {
    return curve.Keys.empty() ? 0 : curve.Keys.front().Time;
}
inline float GetEndTime(const engine::Curve& curve) {
    return curve.Keys.empty() ? 0 : curve.Keys.back().Time;
}
inline float GetDuration(const engine::Curve& curve) {
    return GetEndTime(curve) - GetStartTime(curve);
}
inline float GetStartValue(const engine::Curve& curve) {
    return curve.Keys.empty() ? 0 : curve.Keys.front().Value;
}
inline float GetEndValue(const engine::Curve& curve) {
    return curve.Keys.empty() ? 0 : curve.Keys.back().Value;
}

}  // namespace AnimationCurveExtensions

/// All nodes below this one, each followed by its own.
std::vector<engine::Node*> GetChildrenRecursive(const engine::Node& node);

/// The address as far as a log may have it: what follows may hold codes and tokens.
std::string_view WithoutQuery(std::string_view url);

std::string_view TrimIfEndsWith(std::string_view text, std::string_view suffix);

}  // namespace game
