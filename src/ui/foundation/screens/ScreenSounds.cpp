/*
 * Chooses the sound event for a change of screens by looking up the screen that opens or closes in
 * a table, with general transition sounds for screens that aren't listed.
 */
#include "ui/foundation/screens/ScreenSounds.h"

#include <algorithm>
#include <string_view>

namespace ui {
namespace {

/// Screens with their own sounds for opening and closing, or with none.
constexpr struct {
    std::string_view ScreenId;
    const char *Opens, *Closes;
} Own[] = {
    {"BattlePassScreen", "event:/Sfx/_UI/Home/UI_BattlePass_Open",
     "event:/Sfx/_UI/Home/UI_BattlePass_Close"},
    {"GachaScreen", "event:/Sfx/_UI/Home/UI_Summons_Open",
     "event:/Sfx/_UI/Home/UI_ScreenTransition_Out"},
    {"GameLoadingScreen", nullptr, nullptr},
    {"ProcessingModal", "event:/Sfx/_UI/Home/UI_ScreenTransition_In", nullptr},
};

}  // namespace

const char* SoundOf(const ScreenStateInfo& info) {
    if (info.ScreenId == info.NextScreenId || !info.TransitionDirection) return nullptr;
    const bool opens = *info.TransitionDirection == ScreenDirection::Forward;
    // Going forward, the new screen decides, otherwise the one being left: from GachaScreen back
    // to Home, the row of GachaScreen counts.
    const std::string& id = opens ? info.NextScreenId : info.ScreenId;
    if (opens && id.empty()) return nullptr;
    const auto own =
        std::ranges::find(Own, std::string_view(id), [](const auto& row) { return row.ScreenId; });
    // A null in a row is final: GameLoadingScreen stays silent instead of getting a general sound.
    if (own != std::end(Own)) return opens ? own->Opens : own->Closes;
    return opens ? "event:/Sfx/_UI/Home/UI_ScreenTransition_In"
                 : "event:/Sfx/_UI/Home/UI_ScreenTransition_Out";
}

}  // namespace ui
