#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Curve.h"
#include "engine/math/Math.h"

namespace engine {
class Node;
}

namespace game {

/// Functions that divide rectangles. Parts are ordered from the top left, with `spacing` between
/// neighbors.
namespace RectExtensions {

std::vector<engine::Rect> SplitHorizontal(const engine::Rect& rect, int columns, float spacing);
std::vector<engine::Rect> SplitVertical(const engine::Rect& rect, int rows, float spacing);
/// Returns the cells as rows of columns.
std::vector<std::vector<engine::Rect>> SplitGrid(const engine::Rect& rect, int rows, int columns,
                                                 float spacing);

// Cut a strip off the rectangle and return it. If `amount` exceeds the rectangle's size, the strip
// is all of it.
engine::Rect CutLeft(engine::Rect& rect, float amount);
engine::Rect CutRight(engine::Rect& rect, float amount);
engine::Rect CutTop(engine::Rect& rect, float amount);
engine::Rect CutBottom(engine::Rect& rect, float amount);
/// Returns the strip directly below the rectangle.
engine::Rect AddBottom(const engine::Rect& rect, float amount);

}  // namespace RectExtensions

/// Properties of curves. All are 0 if the curve has no keys.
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

/// Returns all descendants in depth-first order, parents before their children.
std::vector<engine::Node*> GetChildrenRecursive(const engine::Node& node);

/// Returns the URL without its query, which may hold codes and tokens that mustn't be logged.
std::string_view WithoutQuery(std::string_view url);

std::string_view TrimIfEndsWith(std::string_view text, std::string_view suffix);

}  // namespace game
