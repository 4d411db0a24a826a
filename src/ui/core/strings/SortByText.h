#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "base/Culture.h"

namespace ui {

/// Sorts things by their texts, in the order of the player's language. Things with equal texts keep
/// their order.
template <class T, class F>
void SortByText(std::vector<T>& things, F textOf) {
    std::vector<std::string> texts;
    for (const T& thing : things) texts.push_back(textOf(thing));
    base::SortTexts(texts);
    std::map<std::string, size_t> places;
    for (const std::string& text : texts) places.emplace(text, places.size());
    std::ranges::stable_sort(things, {}, [&](const T& thing) { return places.at(textOf(thing)); });
}

}  // namespace ui
