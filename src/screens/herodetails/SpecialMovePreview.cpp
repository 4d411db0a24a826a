/*
 * Fills the body of a drawer that describes a special move, starting either from a piece of gear
 * and a hero or from a move as a hero has it. Build wraps its arguments in a function, which a
 * Renderer calls when the drawer initializes the preview element, and that function picks the
 * matching SetData. Both versions of SetData fill the same header and exclusive tag, then hide the
 * section that belongs to the other version. The one for gear also lists the other heroes who can
 * have the move.
 */
#include "screens/herodetails/SpecialMovePreview.h"

#include <set>

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/drawers/SideDrawerInventoryItemHeader.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

namespace {

constexpr Text OthersCount{"ID_SCREENS_SPECIALMOVE_PREVIEW_DRAWER_ALTERNATE_LEGENDS"};

// A template because the picture's SetData receives either type of move as it is. The two types
// offer their name, levels and cost in different ways, so the callers read these and pass them in.
template <class Move>
void ShowHeader(toolkit::Element& preview, const Move& move, const std::string& name, int level,
                int maxLevel, int cost) {
    auto& header = MustQ<SideDrawerInventoryItemHeader>(preview);
    const auto picture = UserInterface::Current().Documents().Instantiate("SpecialMoveElement");
    MustQ<SpecialMoveElement>(*picture).SetData(move);
    header.SetIcon(picture);
    header.SetSize(HeaderSize::LARGE);
    header.SetTitle(name);
    header.SetSubtitle(StringUtils::Format(SpecialMovesStrings::LevelWithValue, level));
    header.SetMoveCost(cost);
    header.SetIsMax(level >= maxLevel);
}

// Leaves the filling of the preview to a function, so that one renderer serves both versions of
// Build.
class Renderer : public SideDrawerComponentRenderer<SpecialMovePreview> {
public:
    using Fill = std::function<void(SpecialMovePreview&)>;
    explicit Renderer(Fill fill)
        : SideDrawerComponentRenderer("SpecialMovePreview"), _fill(std::move(fill)) {}

protected:
    void InitializeElement(SpecialMovePreview& preview) override { _fill(preview); }

private:
    const Fill _fill;
};

SideDrawerSpecialMovePreviewBuilder::DrawerDataPtr Drawer(Renderer::Fill fill) {
    const auto data = std::make_shared<SideDrawerCustomData>(UIPosition::Right);
    data->AddComponentRenderer(std::make_shared<Renderer>(std::move(fill)));
    return data;
}

}  // namespace

// Reads the gear's values once, so the preview does not follow later changes of the move. `hero`
// must not be null, since it is dereferenced for the list of other heroes.
void SpecialMovePreview::SetData(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero,
                                 bool isExclusive) {
    const auto now = move->Now();
    ShowHeader(*this, move, now->Presentable.Name, now->LevelXP.Level,
               now->LevelProfile->max_level(),
               SpecialMoveElement::GetSpecialMoveCostFromLevelProfile(now->LevelProfile->i_d()));
    ShowExclusive(isExclusive);
    SetVisible(Q("for-a-hero"), false);
    MustQ<RichTextElement>(*this, "description").SetRichText(now->Presentable.Description);
    // The effects depend on who uses the move, so this component gets the hero as well as the
    // gear.
    MustQFromInstance<SpecialEffectComponent>(*this, "effects").SetEffectData(*move, {}, hero);
    const auto& tags = now->Template->u_i_tags();
    MustQFromInstance<TagList>(*this, "for-anybody").InitializeTagIds({tags.begin(), tags.end()});
    ShowOthers(move, *hero);
}

void SpecialMovePreview::SetData(const SpecialMovePtr& move, bool isExclusive) {
    ShowHeader(*this, move, move->Name(), move->Level, move->MaxLevel(), move->EnergyCost());
    ShowExclusive(isExclusive);
    SetVisible(Q("for-anybody"), false);
    const auto details = std::make_shared<SpecialMoveDetailsData>();
    details->SetSpecialMove(move);
    MustQ<SpecialMoveDetails>(*this).SetDataSource(details);
    SetVisible(MustQ(*this, "special-move-details__name").Parent(), false);  // the header shows it
}

void SpecialMovePreview::ShowExclusive(bool isExclusive) {
    Element& tag = MustQ(*this, "exclusive-tag");
    SetVisible(&tag, isExclusive);
    MustQ<InfoButton>(tag).SetTooltipData("exclusive_tag", "",
                                          SpecialMovesStrings::SpecialPreviewDrawerExclusiveTooltip,
                                          UIPosition::Left);
}

// Adds one entry per hero, each with the effects worked out for that hero. Entries are appended to
// what the list already holds, so a preview should be filled once.
void SpecialMovePreview::ShowOthers(const heroes::GearPtr& move, const heroes::ICharacter& hero) {
    using trov::assets::characters::common::Name;
    Element& list = MustQ(*this, "others-list");
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // Starting with the hero's own name key keeps that hero out of the list. Templates that share
    // a key count once: for hero A and the templates A, B, B and C, the set ends as A, B and C,
    // which gives two entries.
    std::set<std::string> shown = {hero.Template()->name_key()};
    if (heroes) {
        for (const auto& other :
             heroes->GetCharacterTemplatesForGearTemplate(*move->Now()->Template)) {
            if (!shown.insert(other->name_key()).second) continue;
            // SetEffectData wants a hero and not a template, so a proxy made from the template
            // stands in.
            const auto proxy = heroes->CreateCharacterProxy(other, "", {1, 1, 0});
            auto& effects =
                AddInstance<SpecialEffectComponent>(list, "AlternateHeroSpecialEffectComponent");
            WriteText(effects, "hero-name", Name(*other));
            MustQ<TrovImage>(effects, "hero-icon").SetImageOrNone(other->presentable().icon());
            effects.SetEffectData(*move, {}, proxy);
        }
    }
    // The set includes the hero, so a size of 1 means that nobody else has the move, and the count
    // is the size less one. Without a manager the size stays 1 and the section is hidden too.
    SetVisible(Q("others"), shown.size() > 1);
    WriteText(*this, "others-count", StringUtils::Format(OthersCount, shown.size() - 1));
    MustQFromInstance<InfoButton>(*this, "others-info")
        .SetTooltipData("alternate_legend", "",
                        SpecialMovesStrings::SpecialPreviewDrawerAlternateLegendTooltip,
                        UIPosition::Left);
}

namespace SideDrawerSpecialMovePreviewBuilder {

DrawerDataPtr Build(const heroes::GearPtr& move, const heroes::ICharacterPtr& hero,
                    bool isExclusive) {
    // Captures copies, because the parameters are references and the function is kept in the
    // drawer's data after Build returns.
    return Drawer([=](SpecialMovePreview& preview) { preview.SetData(move, hero, isExclusive); });
}

DrawerDataPtr Build(const SpecialMovePtr& move, bool isExclusive) {
    return Drawer([=](SpecialMovePreview& preview) { preview.SetData(move, isExclusive); });
}

}  // namespace SideDrawerSpecialMovePreviewBuilder
}  // namespace ui
