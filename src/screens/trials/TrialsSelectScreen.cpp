/*
 * Keeps a sorted list of trial cards in step with the trials manager and remembers which one is
 * selected. Changes in the manager or in a card call Refresh, which schedules ShowTrials; that
 * collects the cards, sorts them and, if the list differs, chooses the selection and hands the
 * list over. The new cards stay invisible until LetCardsIn runs and animates them. Cards are
 * reused between updates, so lists can be compared by pointer.
 */
#include "screens/trials/TrialsSelectScreen.h"

#include <algorithm>

#include "screens/trials/TrialCard.h"
#include "screens/trials/TrialsDialogs.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using modes::TrialsManager;

TrialsSelectScreenData::TrialsSelectScreenData() {
    BgType = TrovBackgroundType::TRIALS_SELECT;
    HeaderTitle = TrialsStrings::Title;
    HeaderData =
        std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK, ResourceBarState::Hidden);
}

void TrialsSelectScreen::Bind() {
    MustQ<ui::TrialList>(*this, "trial-list")
        .SetupForScreenInit(
            Data()->TrialList,
            [this](int, const ItemDataPtr& item) {
                const auto trial = std::dynamic_pointer_cast<TrialCardData>(item);
                Data()->CurrentTrialId = trial ? trial->TrialId : "";
            },
            [this](const auto&) {
                // Tells the list where to start. An identifier that isn't shown gives 0, the first
                // card. The comparison is exact, which works because ChooseCurrent stores the
                // identifier as the card spells it.
                const auto& id = Data()->CurrentTrialId;
                const auto current = std::ranges::find(_shown, id, &TrialCardData::TrialId);
                return current == _shown.end() ? 0 : static_cast<int>(current - _shown.begin());
            });
    MustQFromInstance<StandardButton>(*this, "trials-select-screen__info-button")
        .SetUp(StandardButtonStyle::Tertiary, TrialsStrings::ModeDescriptionHint,
               [] {
                   ScreenManager::Instance()->ShowOverlay<TrialsModeDescriptionDialog>(
                       std::make_shared<TrialsModeDescriptionDialogData>());
               })
        ->SetIcon("icon_help");
    auto* const trials = GameUIManager::ManagerOfType<TrialsManager>();
    if (!trials) return;
    // Both scheduled items must exist before the subscriptions and the request below, since
    // Refresh and ShowTrials use them without a test.
    _refresh = Schedule([this](auto) { ShowTrials(); });
    _laidOut = Schedule([this](auto) { LetCardsIn(); });
    Subs.Add(trials->ActiveTrialIdsAsObservable().Subscribe([this] { Refresh(); }));
    Subs.Add(trials->TrialAssetsAsObservable().Subscribe([this] { Refresh(); }));
    GameUIManager::SendUIMessage(TrialsFetchActiveMessage());
}

// Returns the card kept for this identifier or creates it. The map ignores case, so "Abc" and
// "abc" share one card.
TrialCardDataPtr TrialsSelectScreen::CardOf(const std::string& id) {
    TrialCardDataPtr& card = _cards[id];
    if (!card) {
        card = std::make_shared<TrialCardData>(id);
        card->Follow();
        // The server knows which trials are open now, and which have opened again.
        Subs.Add(card->OnPropertyChanged([this](auto&, std::string_view property) {
            // These two properties can change which trials belong in the list and their order.
            // Other changes concern the card alone and cause no request.
            if (property != "Availability" && property != "Trial") return;
            Refresh();
            GameUIManager::SendUIMessage(TrialsFetchActiveMessage());
        }));
    }
    return card;
}

void TrialsSelectScreen::ShowTrials() {
    const auto& manager = *GameUIManager::ManagerOfType<TrialsManager>();
    std::vector<TrialCardDataPtr> trials;
    const auto add = [&](const std::string& id) {
        if (id.empty()) return;
        const auto card = CardOf(id);
        // The same trial can be both active and among the assets, and is listed once.
        if (std::ranges::count(trials, card) == 0) trials.push_back(card);
    };
    for (const std::string& id : manager.ActiveTrialIds()) add(id);
    for (const auto& trial : manager.TrialAssets()) {
        const auto window =
            AvailabilityWindow::From(trial->has_start_at() ? &trial->start_at() : nullptr, nullptr);
        if (window.State() == AvailabilityState::Upcoming) add(trial->id());
    }
    // Forgets cards that are no longer listed. If such a trial comes back, CardOf makes a new card
    // and asks for its data again.
    std::erase_if(_cards,
                  [&](const auto& card) { return std::ranges::count(trials, card.second) == 0; });
    std::ranges::stable_sort(trials, {}, [](const TrialCardDataPtr& trial) {
        const auto end = trial->Window().EndAt;
        const int order = trial->Availability() == AvailabilityState::Live       ? 0
                          : trial->Availability() == AvailabilityState::Upcoming ? 1
                                                                                 : 2;
        // False sorts before true, so trials with an end precede those without one in the same
        // group. A live trial ending tomorrow comes before a live one with no end, and both before
        // any upcoming one. The identifier settles ties, which keeps the order steady between
        // updates.
        return std::tuple(order, !end, end, base::ToLowerAscii(trial->TrialId));
    });
    // The same cards in the same order need no update. Going on would hide the list and replay the
    // animation for nothing.
    if (trials == _shown) return;
    _shown = std::move(trials);
    // Must come after _shown is set and before the list gets its items, because the list's
    // callback looks up the selection in _shown.
    ChooseCurrent();
    Data()->TrialList->SetTrials(toolkit::MakeItems(_shown));
    Data()->SetHasTrials(!_shown.empty());
    Data()->SetIsListEmpty(_shown.empty());
    MustQ<ui::TrialList>(*this).InlineStyle().SetOpacity(0);
    _laidOut->ExecuteLater(0);
}

void TrialsSelectScreen::LetCardsIn() {
    auto& list = MustQ<ui::TrialList>(*this);
    list.InlineStyle().SetOpacity(1);
    const auto coming = _coming.Begin();
    coming->FillsBackwards = true;
    // Each card starts 0.06 seconds after the one before, while the earlier ones are still moving.
    // The third starts at 0.12 and comes to rest at 0.42.
    float at = 0;
    for (auto* const card : list.All<TrialCard>()) {
        coming->Insert(at, MarbolenTween::PosYFromTo(*card, 20, 0, 0.3f));
        coming->Insert(at, MarbolenTween::FadeFromTo(*card, 0, 1, 0.2f));
        at += 0.06f;
    }
}

void TrialsSelectScreen::ChooseCurrent() {
    std::string& current = Data()->CurrentTrialId;
    if (_shown.empty()) return current.clear();
    auto chosen = std::ranges::find_if(_shown, [&](const TrialCardDataPtr& trial) {
        return base::EqualsIgnoreCase(trial->TrialId, current);
    });
    // Runs only while nothing is chosen. A pending loss wins over a run in progress, even if that
    // trial stands further down the list.
    for (const auto status : {TrialCardStatus::LossPending, TrialCardStatus::InProgress}) {
        if (chosen == _shown.end()) {
            chosen = std::ranges::find(_shown, status, &TrialCardData::Status);
        }
    }
    current = chosen == _shown.end() ? _shown.front()->TrialId : (*chosen)->TrialId;
}

}  // namespace ui
