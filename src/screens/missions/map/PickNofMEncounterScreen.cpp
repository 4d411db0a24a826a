/*
 * Lets the player pick a fixed number of rewards and submits them, or shows the offer read-only in
 * preview mode. The data object sets the limit and loads the cards into `Cards`, which the list
 * element and the screen share. Each "SelectedIndices" notification from there leads to
 * `ShowChoice`, which updates the remaining count and the confirm button. `Confirm` then sends the
 * picks and closes the screen through a callback.
 */
#include "screens/missions/map/PickNofMEncounterScreen.h"

#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

static constexpr const char* ConfirmButton = "pick-n-of-m-encounter-screen__confirm";

/// Returns the indices of the rewards that the player has picked earlier.
static std::vector<int> EarlierPicks(const missions::NodeWithState& node) {
    using missions::assets::missions::client::encounters::PickNofMEncounterResolveData;
    // Without resolve data, or with data of another type, there are no earlier picks.
    const auto& data = node.EncounterResolveData();
    const auto picks = data ? data->TryUnpack<PickNofMEncounterResolveData>() : nullptr;
    if (!picks) return {};
    return {picks->selected_indices().begin(), picks->selected_indices().end()};
}

// `node` has been moved from once `Node` is initialized, so the other members and the body must
// read `Node`. That works because `Node` is declared before `IsCompleted`. Neither `node` nor
// `offer` may be null.
PickNofMEncounterScreenData::PickNofMEncounterScreenData(missions::NodePtr node,
                                                         std::shared_ptr<const StartData> offer,
                                                         bool inPreviewMode)
    : Node(std::move(node)),
      InPreviewMode(inPreviewMode),
      IsCompleted(Node->Complete() == missions::MapElementComplete::Completed),
      NumChoices(static_cast<int>(offer->num_choices())) {
    ClickBlockerToDismiss = InPreviewMode;  // a tap beside the cards would discard the picks
    SetLocalizedTitle(!InPreviewMode ? CommonStrings::NofMCurrentTitle
                      : IsCompleted  ? CommonStrings::NofMPastTitle
                                     : CommonStrings::NofMFutureTitle);
    // Must precede loading the cards, since the selection handler consults the limit when the
    // earlier picks are restored.
    Cards->MaxSelections = InPreviewMode ? 0 : NumChoices;
    // The inner pointer refers to the choices inside `offer` but shares ownership of the whole
    // message, which therefore lives as long as the list needs it.
    Cards->SetBrokerageList(
        std::make_shared<economy::BrokerageListAsset>(
            std::shared_ptr<const economy::BrokerageListAsset::Message>(offer, &offer->choices())),
        IsCompleted ? EarlierPicks(*Node) : std::vector<int>());
}

void PickNofMEncounterScreen::Bind() {
    const auto confirm = MustQFromInstance<StandardButton>(*this, ConfirmButton)
                             .SetUp(
                                 StandardButtonStyle::Primary, CommonStrings::ConfirmText,
                                 [this] { return Confirm(); }, StandardButtonSize::Large);
    confirm->SetIsVisible(!Data()->InPreviewMode);
    MustQ<ModalCloseButton>(*this).ButtonCallback = [this] { Close(); };
    MustQ<NofMList>(*this).SetDataSource(Data()->Cards);
    Subs.Add(Data()->Cards->OnPropertyChanged([this](auto&, std::string_view property) {
        if (property == "SelectedIndices") ShowChoice();
    }));
    // The subscription reports only later changes, so the initial text and button state are set
    // here.
    ShowChoice();
    for (const char* const part : {"pick-n-of-m-encounter-screen__contents", "dialog__root"}) {
        auto& element = MustQ(*this, part);
        element.Schedule([&element](auto) { element.RemoveClass("dialog--init-hidden"); });
    }
}

void PickNofMEncounterScreen::ShowChoice() {
    PickNofMEncounterScreenData& data = *Data();
    const int chosen = static_cast<int>(data.Cards->SelectedIndices().size());
    // A preview gives the full number, whatever is selected; otherwise 3 choices with 1 picked
    // leave 2. For a completed node, the format presents the number as selections made instead.
    const int remaining = data.InPreviewMode ? data.NumChoices : data.NumChoices - chosen;
    data.SetRemainingText(StringUtils::Format(data.IsCompleted
                                                  ? CommonStrings::NofMSelectionsMadeFormat
                                                  : CommonStrings::NofMSelectionsRemainingFormat,
                                              remaining));
    MustQFromInstance<StandardButton>(*this, ConfirmButton)
        .GetOrCreateData()
        ->SetIsEnabled(remaining == 0);
}

base::Task<> PickNofMEncounterScreen::Confirm() {
    const missions::NodePtr& node = Data()->Node;
    // Submits indices in the brokerage list, as `Chosen` has translated them from card positions.
    // Closing is left to the callback, which uses `this` and is therefore tied to the screen's
    // lifetime.
    return GameUIManager::Ask(
        TrovMoveToAndStartPickNofMEncounter(node->MissionID(), node->ID(), Data()->Cards->Chosen()),
        WhileAlive(*this, [this] { Close(); }));
}

}  // namespace ui
