/*
 * Shows the open rifts, the details of the chosen one and a countdown to the next. Changes to
 * activations, difficulties or followed missions call Refresh, which schedules ShowRifts. That
 * method rebuilds the cards from the activations and the started missions, reusing known cards so
 * that their selection survives. Selections in the list, and ShowRifts when the current rift is
 * gone, go through Choose, which keeps CurrentRift, the details and the button in step. When the
 * countdown ends, the server is asked for the next rift, and new activations then come in through
 * the same subscriptions.
 */
#include "screens/missions/rifts/RiftSelectScreen.h"

#include <algorithm>

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "modes/rifts/RiftsManager.h"
#include "screens/missions/rifts/RiftCard.h"
#include "toolkit/controls/Label.h"
#include "trov/services/rifts/game/v1/rifts.pb.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using missions::MissionManager, missions::MissionPtr;
using modes::RiftsManager;

namespace {

/// Returns whether the mission is one that the server opens for a limited time.
bool IsRift(const missions::MissionWithState& mission) {
    // Without its asset a mission doesn't count as a rift, so callers have to ask again once the
    // asset has loaded.
    return mission.Asset() &&
           std::ranges::any_of(
               mission.Asset()->requirements().requirement_data(),
               [](const auto& data) { return data.type() == "missions:activated"; });
}

/// Asks the server to open the next rift. It doesn't do so by itself.
base::Task<> OpenNext() {
    auto* const rifts = GameUIManager::ManagerOfType<RiftsManager>();
    auto* const missions = GameUIManager::ManagerOfType<MissionManager>();
    if (!rifts || !missions) co_return;
    // The order matters: the rifts are filled first, so that the activations fetched afterwards
    // can include the new one. ShowRifts builds the list from these activations.
    co_await rifts->BackfillRifts();
    co_await missions->RefreshMissionActivations();
}

}  // namespace

RiftSelectScreenData::RiftSelectScreenData() {
    BgType = TrovBackgroundType::RIFTS;
    HeaderTitle = "ID_COMMON_TITLES_BASE_RIFTS";
    HeaderState = TrovHeaderState::SHOW_BACK;
}

void RiftSelectScreen::Bind() {
    MustQ<RiftList>(*this, "rift-list")
        .SetupForScreenInit(
            Data()->RiftList,
            [this](int, const ItemDataPtr& rift) {
                Choose(std::dynamic_pointer_cast<RiftCardData>(rift));
            },
            [this](const auto& rifts) {
                // Preselects the current rift when the screen is bound again, or the first entry
                // if that rift is not in the list.
                const auto current = std::ranges::find(rifts, Data()->CurrentRift);
                return current == rifts.end() ? 0 : static_cast<int>(current - rifts.begin());
            });
    MustQFromInstance<StandardButton>(*this, "rift-select-screen__enter-rift")
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_SCREENS_RIFTS_BASE_ENTER_RIFT"},
            [this] {
                // The rift is read when the button is pressed, so the mission is that of the
                // difficulty selected by then. Choose hides the button while CurrentRift is null.
                return GameUIManager::Ask(
                    TrovGoToMissionMessage(Data()->CurrentRift->Mission()->ID()));
            },
            StandardButtonSize::Large);
    Choose(Data()->CurrentRift);  // also after returning from another screen
    auto* const rifts = GameUIManager::ManagerOfType<RiftsManager>();
    auto* const missions = GameUIManager::ManagerOfType<MissionManager>();
    if (!rifts || !missions) return;
    // Follow skips missions that are already in the map, so it is emptied to subscribe to them
    // anew.
    _missions.clear();
    // Must exist before the subscriptions below, because their callbacks use it through Refresh.
    _refresh = Schedule([this](auto) { ShowRifts(); });
    Subs.Add(missions->MissionActivationsAsObservable().Subscribe([this] { Refresh(); }));
    Subs.Add(missions->DifficultiesAsObservable().Subscribe([this] { Refresh(); }));
    Subs.Add(rifts->NextRiftAvailableAtAsObservable().Subscribe(
        [this](const Time& next) { ShowNext(next); }));
}

// ShowRifts calls this on every pass, so the map makes sure that each mission is subscribed to
// once. A mission whose asset is missing is followed too: the arrival of the asset then triggers
// the pass that can list it.
bool RiftSelectScreen::Follow(const MissionPtr& mission) {
    if (!_missions.contains(mission)) {
        const auto change = [](const auto&) { return base::Unit(); };
        // Both streams are mapped to the same empty value so that they can be merged. Only the
        // fact that something changed matters.
        _missions[mission] = base::Merge(mission->AssetObservable().Select(change),
                                         mission->Changed().Select(change))
                                 .Subscribe([this] { Refresh(); });
    }
    return mission->Asset() != nullptr;
}

// Collects the difficulties of a rift that can be played now, in the order of the mission's
// variants. Variants without a mission ID, or whose asset is still missing, are left out.
RiftCardData::DifficultyList RiftSelectScreen::DifficultiesOf(const MissionPtr& mission,
                                                              const Activations& activations) {
    const auto& missions = *GameUIManager::ManagerOfType<MissionManager>();
    RiftCardData::DifficultyList difficulties;
    const auto add = [&](const std::string& missionId, const std::string& difficultyId) {
        const auto opened = std::ranges::find(activations, missionId, [](const auto& activation) {
            return activation->mission_i_d();
        });
        const bool isOpen = opened != activations.end();
        if (missionId.empty()) return;
        RiftDifficultyOption option{missions.GetMission(missionId), difficultyId, {}};
        // A closed difficulty is only offered if it has been started. If Normal is open and Hard
        // has closed, Hard is listed while it is in progress and dropped otherwise.
        if (!isOpen && !option.Mission->IsStarted()) return;
        if (!Follow(option.Mission)) return;
        // Until the difficulty is known, its ID serves as the label.
        if (const auto difficulty = missions.GetDifficulty(difficultyId)) {
            option.Label = difficulty->presentable().name_localized().translated();
        }
        // Without an activation ClosesAt stays empty, and the card falls back to the expiry of the
        // mission.
        if (isOpen && (*opened)->has_expires_at()) {
            option.ClosesAt = base::ToUtcTime((*opened)->expires_at());
        }
        difficulties.push_back(std::move(option));
    };
    for (const auto& variant : mission->DifficultyVariants()) {
        add(variant.mission_i_d(), variant.difficulty());
    }
    // A mission without usable variants is offered as its own single difficulty.
    if (difficulties.empty()) add(mission->ID(), mission->MissionDifficultyID());
    return difficulties;
}

// Rebuilds the list from scratch, but keeps the card objects of known rifts. `open` may name a
// rift several times, once per difficulty or both as activated and as started.
void RiftSelectScreen::ShowRifts() {
    const auto& missions = *GameUIManager::ManagerOfType<MissionManager>();
    const Activations activations = missions.MissionActivations();
    std::vector<RiftCardDataPtr>& listed = Data()->Rifts;
    std::vector<RiftCardDataPtr> rifts;
    const auto has = [](const RiftCardDataPtr& rift, const MissionPtr& mission) {
        return std::ranges::count(rift->Difficulties(), mission, &RiftDifficultyOption::Mission) >
               0;
    };
    MissionManager::MissionList open;
    for (const auto& activation : activations) {
        open.push_back(missions.GetMission(activation->mission_i_d()));
    }
    // Started rifts stay in the list after closing, because their rewards can still be claimed.
    std::ranges::copy_if(missions.Missions(), std::back_inserter(open),
                         [](const MissionPtr& mission) { return mission->IsStarted(); });
    for (const MissionPtr& mission : open) {
        // Follow comes first, so that missions whose asset is still loading are subscribed to
        // before they are skipped.
        if (!Follow(mission) || !IsRift(*mission)) continue;
        const auto isOf = [&](const RiftCardDataPtr& rift) { return has(rift, mission); };
        // If Normal and Hard are both open, Normal creates a card that holds both, and Hard is
        // then found on it here.
        if (std::ranges::any_of(rifts, isOf)) continue;  // already listed, at another difficulty
        auto difficulties = DifficultiesOf(mission, activations);
        if (difficulties.empty()) continue;
        // A known card remembers its selected difficulty, which SetDifficulties keeps if it is
        // still offered. A new card would start over.
        const auto known = std::ranges::find_if(listed, isOf);
        rifts.push_back(known == listed.end() ? std::make_shared<RiftCardData>() : *known);
        rifts.back()->SetDifficulties(std::move(difficulties));
        // The card owns this callback, so a shared pointer to the card in it would form a cycle
        // and keep the card alive.
        rifts.back()->OnDifficultyChanged =
            WhileAlive(*this, [this, rift = std::weak_ptr(rifts.back())] {
                if (rift.lock() == Data()->CurrentRift) Choose(rift.lock());
            });
    }
    // Rifts without an end come last: an empty optional sorts before any date, so the leading flag
    // has to reverse that. Ends at 14:00, none and 12:00 become 12:00, 14:00, none. The ID settles
    // ties, which keeps the order steady between passes.
    std::ranges::stable_sort(rifts, {}, [](const RiftCardDataPtr& rift) {
        return std::tuple(!rift->EndDate(), rift->EndDate(), rift->Mission()->ID());
    });
    // Compares card pointers, not contents. If the same cards remain in the same order, the list
    // is left alone, since their properties were already updated by SetDifficulties.
    if (rifts != listed) {
        listed = std::move(rifts);
        Data()->RiftList->SetRifts(toolkit::MakeItems(listed));
    }
    // The player's choice stands as long as its card is listed. Otherwise a rift in progress is
    // preferred to the first to close, and null clears the details.
    if (std::ranges::count(listed, Data()->CurrentRift) > 0) return;
    const auto begun = std::ranges::find(listed, RiftCardStatus::InProgress, &RiftCardData::Status);
    Choose(begun != listed.end() ? *begun : listed.empty() ? nullptr : listed.front());
}

void RiftSelectScreen::Choose(const RiftCardDataPtr& rift) {
    Data()->CurrentRift = rift;
    auto& details = MustQ<RiftDetails>(*this, "rift-details");
    details.SetDataSource(rift);
    SetVisible(&details, rift != nullptr);
    SetVisible(Q("rift-select-screen__enter-rift"), rift != nullptr);
}

// Runs for each new time of the next rift. An empty time hides the countdown, and a running one is
// dropped before another starts.
void RiftSelectScreen::ShowNext(Time next) {
    SetVisible(Q("rift-select-screen__timer-container"), next.has_value());
    _next.reset();
    if (!next) return;
    _next.emplace(
        MustQ<toolkit::Label>(*this, "rift-select-screen__timer"),
        CountdownLabelController::Options{
            .Format = CountdownLabelController::FormatSpecificity::Detailed, .Completed = [this] {
                // Stays hidden until ShowNext receives another time. If the request fails, the
                // error is only logged, so no expired countdown remains on screen.
                SetVisible(Q("rift-select-screen__timer-container"), false);
                base::FireAndForget(OpenNext(), [](const std::exception_ptr& error) {
                    engine::Log::Exception(error, "RiftSelectScreen: loading the next rift");
                });
            }});
    _next->Start(*next);
}

}  // namespace ui
