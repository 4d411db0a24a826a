#pragma once

#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The set of resources whose amounts the header shows.
enum class ResourceBarState : int32_t { Currencies, Missions, Rifts, Summons, Hidden, Custom };

/// The states of the game's header: with the player's data, as on the home screen, or with a back
/// button and the screen's title.
struct TrovHeaderState : HeaderState {
    static constexpr const char *SHOW_FULL = "SHOW_FULL", *SHOW_BACK = "SHOW_BACK",
                                *SHOW_BACK_AND_RESOURCES = "SHOW_BACK_AND_RESOURCES";
};

struct TrovHeaderData : HeaderData {
    explicit TrovHeaderData(std::string state, std::optional<ui::ResourceBarState> resourceBar = {})
        : HeaderData(std::move(state)), ResourceBarState(resourceBar) {}
    TrovHeaderData(std::string state, std::string title, std::function<void()> onBack)
        : HeaderData(std::move(state), std::move(title), std::move(onBack)) {}

    /// If empty, the resources stay as they are.
    std::optional<ui::ResourceBarState> ResourceBarState;
};

}  // namespace ui
