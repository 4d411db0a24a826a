/*
 * Chooses the heroes who stand on the home stage and passes them to the director. A changed
 * avatar, a new venue while home is open, and the transition into the home screen all end in
 * InitHomeFE3DStageAndModel, which ignores the event's own value and reads the current state
 * again. That method takes the heroes of the venue, prefers the hero of the profile picture, and
 * dresses the result before it is applied. It also keeps the venue in _venue for later comparison
 * and lowers _isReady while the director is at work.
 */
#include "game/scenes/HomeStage.h"

#include <algorithm>

#include "base/Equal.h"
#include "economy/inventory/InventoryManager.h"
#include "engagement/home/HomeScreenManager.h"
#include "engine/core/World.h"
#include "game/client/ZEK.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "heroes/roster/CharactersManager.h"
#include "landing/assets/home/client/home.pb.h"
#include "platform/assets/Presentables.h"
#include "platform/core/Root.h"
#include "screens/home/HomeMenuScreen.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/fe_characters/common/presentables/fe_characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using Characters = std::vector<FrontEndDirectorConfigs::Character>;
using trov::assets::cosmetics::common::presentables::CosmeticPresentable;
using trov::assets::fe_characters::common::presentables::FECharacterPresentable;

// The address in the result is empty if the cosmetic names no model, so callers have to check it
// before they show the hero.
FrontEndDirectorConfigs::Character CharacterOf(const CosmeticPresentable& cosmetic) {
    return {cosmetic.f_e_object_template().object_template(),
            cosmetic.pose().empty() ? "idle" : cosmetic.pose()};
}

// Returns the hero of the player's profile picture, if there is one.
Characters SelectedCharacter(platform::Root& root, const std::string& avatar) {
    // Without this check, an empty avatar would match an avatar item that has no icon.
    if (avatar.empty()) return {};
    for (const auto& item : root.MustGetManagerOfType<economy::InventoryManager>().AllItems()) {
        if (!item->ID().starts_with("avatar/") || item->Icon() != avatar) continue;
        const auto cosmetic = item->TryGetPresentable<CosmeticPresentable>();
        // The first item with the right icon decides. If it isn't owned or has no usable model,
        // the result is empty and the caller falls back to the venue's heroes.
        if (item->Quantity() == 0 || !cosmetic) break;
        if (const auto hero = CharacterOf(*cosmetic); !hero.Address.empty()) return {hero};
        break;
    }
    return {};
}

// The venue names only models. The pose comes from the roster's cosmetic with the same address,
// the last one if several share it, and stays empty if there is none.
Characters CharactersOf(platform::Root& root, const engagement::HomeScreenManager::Venue& venue) {
    using zek::assets::presentables::common::TryGetPresentables;
    const auto cosmetics = root.MustGetManagerOfType<heroes::CharactersManager>().CosmeticItems();
    Characters characters;
    for (const auto& shown : TryGetPresentables<FECharacterPresentable>(venue.presentables())) {
        FrontEndDirectorConfigs::Character hero{shown.character_model().object_template(), {}};
        if (hero.Address.empty()) continue;
        for (const auto& [item, cosmetic] : cosmetics) {
            if (const auto known = CharacterOf(*cosmetic); known.Address == hero.Address) {
                hero = known;
            }
        }
        characters.push_back(hero);
    }
    return characters;
}

/// Replaces heroes in their default look by the look that the player has chosen for them.
void Dress(platform::Root& root, Characters& shown) {
    const auto& roster = root.MustGetManagerOfType<heroes::CharactersManager>();
    for (const auto& hero : roster.Characters()) {
        const auto own = roster.GetCosmetic(hero->Template()->default_cosmetic_item());
        const auto worn = roster.GetCosmetic(hero->CosmeticItemId());
        // A chosen look without a model is skipped, because it would replace a visible hero by an
        // empty address.
        if (!own || !worn || CharacterOf(*worn).Address.empty()) continue;
        // Only entries that show the default model are changed. A profile picture with another
        // look of the same hero keeps that look.
        for (auto& each : shown) {
            if (each.Address == CharacterOf(*own).Address) each = CharacterOf(*worn);
        }
    }
}

}  // namespace

HomeStage* HomeStage::Instance() { return engine::World::Current().Find<HomeStage>(); }

bool HomeStage::IsCurrent() {
    const auto* const screens = ui::ScreenManager::Instance();
    return screens && screens->ActiveScreen() == "HomeMenuScreen";
}

void HomeStage::OnStart() {
    Subs.Add(
        ui::GameUIManager::Instance()
            .Store.Select([](const ui::RootState& state) { return state.LocalPlayerData.Avatar; })
            .ObserveOnMainThread()
            .Subscribe([this](const std::string&) { InitHomeFE3DStageAndModel(); }));
    if (const auto root = ZEK::CurrentRoot()) {
        Subs.Add(root->MustGetManagerOfType<engagement::HomeScreenManager>()
                     .ActiveVenueAsObservable()
                     .ObserveOnMainThread()
                     .Subscribe([this](const auto& venue) {
                         // Home applies the new venue when the player returns.
                         if (IsCurrent() && !base::Equal(venue, _venue)) {
                             InitHomeFE3DStageAndModel();
                         }
                     }));
    }
    if (const auto* const director = FrontEndDirector::Instance()) {
        Subs.Add(director->FallbackCharacterAsObservable().Subscribe(
            ui::HomeMenuScreen::SetNo3DModelPose));
    }
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    Subs.Add(screens->ScreenState().Subscribe([this](const ui::ScreenStateInfo& info) {
        if (info.ScreenState == ui::ScreenStates::TransitionIn &&
            info.ScreenId == "HomeMenuScreen") {
            InitHomeFE3DStageAndModel();
        }
    }));
}

// Readiness is set first, so that the early returns for a missing venue or a venue without heroes
// leave nothing to wait for.
void HomeStage::InitHomeFE3DStageAndModel() {
    _isReady = true;
    const auto root = ZEK::CurrentRoot();
    const auto venue =
        root ? root->MustGetManagerOfType<engagement::HomeScreenManager>().ActiveVenue() : nullptr;
    // A missing venue is stored too. The first one to arrive later then differs from it and starts
    // the setup again.
    _venue = venue;
    if (!venue) return;
    if (auto* const stages = FrontEndStageManager::Instance(); stages && DefaultStage) {
        stages->RegisterDefaultStage(*DefaultStage);
        stages->SwitchToDefaultStage();
    }
    const Characters venues = CharactersOf(*root, *venue);
    // This comes before the profile picture is looked up, so a venue without heroes shows nobody,
    // not even the hero of the picture.
    if (venues.empty()) return;
    Characters shown = SelectedCharacter(
        *root, ui::GameUIManager::Instance().Store.State()->LocalPlayerData.Avatar);
    if (shown.empty()) shown = venues;
    Dress(*root, shown);
    // This must precede the call. If the completion ran at once, a later assignment would
    // overwrite its true and the stage would never become ready.
    _isReady = false;
    FrontEndDirectorConfigs::ApplyDirectorConfig("idle", shown,
                                                 {.Completion = [self = engine::Ref(*this)](bool) {
                                                     // The scene may be gone by the time the director
                                                     // finishes. The completion's argument is ignored, so
                                                     // a failed attempt ends the waiting as well.
                                                     if (self) self->_isReady = true;
                                                 }});
}

}  // namespace game
