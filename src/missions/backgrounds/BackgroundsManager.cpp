/*
 * Passes each loaded list of background assets on to subscribers, after dropping those whose id an
 * earlier one already has; Init starts this and Shut ends it.
 */
#include "missions/backgrounds/BackgroundsManager.h"

#include <unordered_set>

namespace missions {

void BackgroundsManager::Init() {
    _assets.emplace(*this);
    _subscription = _assets->AllValues().Subscribe([this](BackgroundList backgrounds) {
        std::unordered_set<std::string> ids;
        std::erase_if(backgrounds,
                      [&ids](const auto& each) { return !ids.insert(each->i_d()).second; });
        _backgrounds.OnNext(std::move(backgrounds));
    });
}

base::Task<> BackgroundsManager::Shut() {
    _subscription.End();
    co_return;
}

}  // namespace missions
