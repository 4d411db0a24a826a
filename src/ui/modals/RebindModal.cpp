/*
 * Fills the swap dialog with a comparison of one special move on two heroes. `OnInit` builds what
 * is known at once, the two descriptions and the buttons, and `OnInitAsync` later adds the price
 * to the swap button. The two are linked by position: the price goes to the last button, so the
 * swap button must stay last.
 */
#include "ui/modals/RebindModal.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsUtils.h"
#include "heroes/schemas/Characters.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/assets/gears/common/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

void BindingStats::SetData(const heroes::ICharacter& hero, const heroes::GearWithState& move) {
    const auto wearer = hero.Template();
    const auto config = move.Now()->Template;
    // The icon is optional, whereas the rich text and the tag list are fetched with `MustQ` and so
    // are expected in the document.
    if (auto* const icon = Q<TrovImage>("binding-stats__legend-icon")) {
        icon->SetImageOrNone(wearer->presentable().icon());
    }
    WriteText(*this, "binding-stats__legend-name", trov::assets::characters::common::Name(*wearer));
    // The description is looked up for the move together with the hero, so the two sides can
    // differ for the same move.
    MustQ<RichTextElement>(*this).SetRichText(
        GetPresentableForCharacter(*config, *wearer).Description, "rich-plaintext");
    MustQ<TagList>(*this).InitializeTagIds({config->u_i_tags().begin(), config->u_i_tags().end()});
}

void RebindModal::OnInit() {
    SwapModal::OnInit();
    const auto data = std::dynamic_pointer_cast<const RebindModalData>(Data());
    if (!data || !data->SpecialMove || !Buttons) return;
    for (const auto& [side, hero] : {std::pair(LeftContainer(), data->SwapFromCharacter),
                                     {RightContainer(), data->SwapToCharacter}}) {
        // A missing container or hero leaves out only its own side.
        if (side && hero) AddInstance<BindingStats>(*side).SetData(*hero, *data->SpecialMove);
    }
    Buttons->AddButton(StandardButtonStyle::Secondary, Text{"ID_COMMON_BUTTONS_BASE_NOT_NOW"},
                       [this] { Close(); });
    // Starts without a cost, so the dialog is usable before the price is known. The callback holds
    // `data` itself and therefore doesn't depend on the modal.
    Buttons->AddCostButton(StandardButtonStyle::Primary, CommonStrings::Swap,
                           [data] {
                               if (data->OnSwapConfirmClicked) data->OnSwapConfirmClicked();
                           },
                           {});
}

base::Task<> RebindModal::OnInitAsync() {
    // Keeps the modal alive while the coroutine is suspended, since `Buttons` is used afterwards.
    const auto self = shared_from_this();
    const auto data = std::dynamic_pointer_cast<const RebindModalData>(Data());
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!data || !data->SpecialMove || !presentations) co_return;
    const auto profile = data->SpecialMove->Now()->LevelProfile;
    // Points at the price inside the profile but shares ownership of the whole profile, so nothing
    // is copied and the price stays valid as long as the asset uses it.
    const std::shared_ptr<const economy::BrokerageListAsset::Message> price(profile,
                                                                            &profile->bind_price());
    const auto cost = co_await presentations->ConvertToPresentation(
        economy::BrokerageListPtr(std::make_shared<economy::BrokerageListAsset>(price)),
        heroes::GearsUtils::NewGearContext(data->SpecialMove->ID()));
    // If there is no price, or no button to put it on, the dialog simply stays without a cost.
    if (!cost || cost->empty() || !Buttons || Buttons->GetButtons().empty()) co_return;
    Buttons->GetButtons().back()->GetOrCreateData()->SetCost(
        CostData{StringUtils::FormatNumber(cost->front()->Quantity), "icon-currencies-soft"});
}

}  // namespace ui
