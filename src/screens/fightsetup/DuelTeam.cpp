/*
 * Keeps the duel team in step with the player's characters. New characters reach Restore and edits
 * in the drawer reach the callback in OpenDrawer; both end in Changed, which updates the power
 * before it tells the subscribers. Only edits in the drawer are saved.
 */
#include "screens/fightsetup/DuelTeam.h"

#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

// Loading and saving must use the same category, or the saved team isn't found again.
static constexpr const char* Category = "duel";

DuelTeam::DuelTeam(const GameModeOverrides::GameMode* mode)
    : _characters(Utils::GetCharacters(mode)) {
    Fighters->Number();
}

base::Subscription DuelTeam::Follow(std::function<void()> changed) {
    auto all = std::make_shared<base::DisposableCollection>();
    // Subscribed before the characters, so that `changed` also hears of a team restored during the
    // next call.
    all->Add(_changed.Subscribe(std::move(changed)));
    all->Add(_characters.Subscribe([this](const auto& characters) { Restore(characters); }));
    // Holding the team keeps it alive for the callback above, which has only a bare `this`.
    return base::Subscription([self = shared_from_this(), all] {
        all->Clear();
        auto* const screens = ScreenManager::Instance();
        if (screens) screens->CloseOverlay<SideDrawerHeroRosterSelectionOverlay>();
    });
}

void DuelTeam::Restore(const FighterListData::Characters& characters) {
    if (characters.empty()) return;  // not loaded yet
    // Load the saved team only once. After that, keep the player's current choice.
    const bool isChosen = std::exchange(_isChosen, true);
    Fighters->Restore(isChosen ? Fighters->Members()
                               : MissionStartHelper::GetSavedSelectedTeamMembers(Category, Size),
                      characters);
    Changed();
}

void DuelTeam::OpenDrawer(DrawerSide side) {
    // The drawer's callback shares ownership, so the team lives as long as the drawer may report a
    // change.
    const auto changed = [self = shared_from_this()] {
        self->Fighters->Number();
        MissionStartHelper::SaveSelectedTeamMembers(Category, self->Fighters->Members());
        self->Changed();
    };
    const auto data =
        std::make_shared<SideDrawerHeroRosterSelectionData>(Fighters, _characters, changed);
    data->Side = side;
    ScreenManager::Instance()->ShowOverlay<SideDrawerHeroRosterSelectionOverlay>(data);
}

void DuelTeam::Changed() {
    Power->SetPower(Fighters->Power());
    _changed.OnNext({});
}

}  // namespace ui
