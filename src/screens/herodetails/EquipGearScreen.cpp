/*
 * Shows a hero's sockets, the runes that fit the selected socket, and the details of the selected
 * rune. The selection lives in the screen data, while `_runes` keeps the latest list for each
 * socket. Changes to those lists lead to ShowRunes and changes to the hero to ShowHero, and both
 * end in ShowRune. Taps first change the selection and then call the same methods. Equipping
 * merely sends a message, so its result reaches the screen through the subscriptions made in Bind.
 */
#include "screens/herodetails/EquipGearScreen.h"

#include <algorithm>
#include <tuple>

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/herodetails/HeroDetailsPage.h"
#include "screens/herodetails/Runes.h"
#include "screens/herodetails/UpgradeGearScreen.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/drawers/SetBonusDrawers.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/gears/GearSocketSlot.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/texts/GearUtils.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"

namespace ui {

using engine::Ease;
using heroes::GearPtr;
using RuneValues = heroes::GearWithState::Values;

EquipGearScreenData::EquipGearScreenData(heroes::ICharacterPtr hero, std::string socket,
                                         GearPtr rune)
    : HeroData(std::move(hero)), OpenToClass(std::move(socket)), OpenToGear(std::move(rune)) {
    BgType = TrovBackgroundType::EMPTY_DETAIL;
    const auto header = std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK_AND_RESOURCES,
                                                         ResourceBarState::Currencies);
    // The hero may be null, as it is by default. The header then gets no title here, and Bind
    // stops early.
    if (HeroData) {
        header->Title =
            StringUtils::ToUpper(trov::assets::characters::common::Name(*HeroData->Template())) +
            " / " + std::string(HeroStrings::EquipRunes);
    }
    HeaderData = header;
}

EquipGearScreen::Parts EquipGearScreen::PartsIn() {
    Parts parts;
    for (const RuneSocket& socket : RuneSockets) parts.push_back(Q(socket.Part));
    parts.insert(parts.end(), {Q("gear-rows"), Q("right")});
    return parts;
}

void EquipGearScreen::Bind() {
    const auto& hero = Data()->HeroData;
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // The methods below use the hero without checking it. That holds because they are reached
    // through the calls and callbacks that Bind sets up after this line.
    if (!hero || !roster) return;
    WriteText(*this, "sub-stat-title", StringUtils::ToUpper(std::string(RuneStrings::SubStats)));
    WriteText(*this, "set-bonus-title", StringUtils::ToUpper(std::string(RuneStrings::SetBonus)));
    WriteText(*this, "no-bonus-label", CommonStrings::None);
    MustQFromInstance<StandardButton>(*this, "upgradeButton")
        .SetUp(
            StandardButtonStyle::Secondary, CommonStrings::UpgradeText,
            [this] {
                // The rune is read when the button is pressed, so the upgrade screen gets the one
                // that is selected then.
                ScreenManager::Instance()->ShowScreen<UpgradeGearScreen>(
                    std::make_shared<UpgradeGearScreenData>(Data()->OpenToGear));
                return LeadingAway(*this);
            },
            StandardButtonSize::Medium);
    MustQFromInstance<StandardButton>(*this, "equipButton")
        .SetUp(
            StandardButtonStyle::Primary, SpecialMovesStrings::Equip,
            [this] { return EquipOrUnequip(); }, StandardButtonSize::Medium);
    Subs.Add(MustQ(*this, "drawer__set-bonus").On<toolkit::ClickEvent>([this](auto&) {
        // The drawer needs a rune that belongs to a set. The pointer to the set is built from the
        // template as well, because the set is a part of it and must not outlive it.
        const auto rune = Data()->OpenToGear ? Data()->OpenToGear->Now() : nullptr;
        if (!rune || !rune->Template->has_gear_set()) return;
        ScreenManager::Instance()->ShowOverlay<SetBonusInfoDrawer>(
            std::make_shared<SetBonusInfoDrawerData>(
                GearSetPtr(rune->Template, &rune->Template->gear_set()),
                RunesOf(*Data()->HeroData->Now())));
    }));
    ShowOnStage(*hero, TrovHeroDetailsMessage::HeroDetailsType::OnHide);

    for (const RuneSocket& socket : RuneSockets) {
        Subs.Add(roster->ObserveEquippableGearByCharacter(socket.Tag, *hero)
                     .Subscribe([this, id = socket.Id](const Runes& runes) {
                         // Lists of the other sockets are stored without redrawing anything.
                         // ChooseSocket finds them here when the player changes to that socket.
                         _runes[id] = runes;
                         if (Data()->OpenToClass == id) ShowRunes();
                     }));
    }
    Subs.Add(hero->NowAsObservable().Subscribe([this](const auto&) { ShowHero(); }));
    // The animation works on the rows that exist at this moment, so it comes after the
    // subscriptions that can create them.
    RevealRunes();
}

void EquipGearScreen::ShowHero() {
    const auto hero = Data()->HeroData->Now();
    for (const RuneSocket& socket : RuneSockets) {
        auto& slot = MustQFromInstance<GearSocketSlot>(*this, socket.Part);
        slot.SetStatClass(socket.Id);
        // The callback refers to the element of RuneSockets itself, so that table must live as
        // long as the slots do.
        slot.SetData(RuneIn(socket.Id, *hero), [this, &socket] { ChooseSocket(socket); });
        slot.SetIsSelected(Data()->OpenToClass == socket.Id);
    }
    ShowRune();
}

void EquipGearScreen::ChooseSocket(const RuneSocket& socket) {
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Home_Tab_Select");
    // The exchange stores the new socket and returns the old one. A second tap on the same socket
    // thus redraws the screen without repeating the animation.
    const bool isOther = std::exchange(Data()->OpenToClass, socket.Id) != socket.Id;
    // The selection goes back to the rune worn in this socket, or to null if it is empty. This
    // must precede ShowHero, which displays the selection.
    Data()->OpenToGear = RuneIn(socket.Id, *Data()->HeroData->Now());
    ShowHero();
    ShowRunes();
    if (isOther) RevealRunes();
}

// Redraws the list to move the highlight, and the details with it. The sockets need no update,
// since they show what is equipped and not what is selected.
void EquipGearScreen::ChooseRune(const GearPtr& rune) {
    Data()->OpenToGear = rune;
    ShowRunes();
}

void EquipGearScreen::ShowRunes() {
    const std::string& socket = Data()->OpenToClass;
    // The socket's ID must be a key of RoleStringLookup, because `at` offers no fallback.
    WriteText(*this, "gears-rows-header",
              StringUtils::ToUpper(StringUtils::Format(
                  RuneStrings::SlotOf, std::string(HeroUtils::RoleStringLookup.at(socket)),
                  std::string(RuneStrings::Slot))));
    // The strongest runes come first. Among equal runes, those that nobody has equipped come first.
    Runes runes = _runes[socket];
    // Negated numbers put high values first: level 5 with rarity 3 gives (-5, -3) and precedes
    // (-5, -2). False sorts before true, which puts unequipped runes ahead. The template ID keeps
    // runes of the same kind together, and full ties stay in the order of the stored list.
    std::ranges::stable_sort(runes, {}, [](const GearPtr& rune) {
        const auto now = rune->Now();
        const auto rarity =
            static_cast<int>(RarityOf(now->Template->presentables()).value_or(Rarity::Unspecified));
        return std::tuple(-now->LevelXP.Level, -rarity, now->TemplateID,
                          !now->Equip.EquipId.empty());
    });
    // `chosen` refers to the screen data, so resetting it clears the selection itself, and
    // ShowRune then hides the details.
    GearPtr& chosen = Data()->OpenToGear;
    if (std::ranges::find(runes, chosen) == runes.end()) chosen = nullptr;  // it has been sold

    SetVisible(Q("no-runes"), runes.empty());
    Element& list = MustQ(*this, "gears-rows-container");
    while (list.Children().size() > runes.size()) list.Remove(*list.Children().back());
    while (list.Children().size() < runes.size()) AddInstance(list, "GearRow");
    // Rows are reused, and row i shows rune i. This relies on one GearRow per child of the list,
    // whose number was just matched to the runes.
    const auto rows = list.All<GearRow>();
    const std::string& hero = Data()->HeroData->ID();
    for (size_t i = 0; i < runes.size(); ++i) {
        const std::string wearer = runes[i]->Now()->Equip.EquipId;
        // The flags say, in this order, that another hero wears the rune, that it is selected, and
        // that this hero wears it.
        rows[i]->SetData(
            *runes[i], [this, rune = runes[i]] { ChooseRune(rune); },
            !wearer.empty() && wearer != hero, runes[i] == chosen, wearer == hero);
    }
    ShowRune();
}

void EquipGearScreen::RevealRunes() {
    const auto sequence = _animRows.Begin();
    if (Element* const header = Q("gears-rows-header")) {
        sequence->Insert(0, MarbolenTween::FadeFromTo(*header, 0, 1, 0.15f));
        sequence->Insert(0, MarbolenTween::PosXFromTo(*header, 30, 0, 0.45f));
    }
    // Each row starts 0.08 s after the one before. The third begins at 0.16 s, is opaque at 0.31 s
    // and stands still at 0.41 s.
    float at = 0;
    for (const auto& row : MustQ(*this, "gears-rows-container").Children()) {
        // Rows with a later start would otherwise be visible until their turn and then vanish to
        // fade in.
        row->InlineStyle().SetOpacity(0);
        sequence->Insert(at, MarbolenTween::FadeFromTo(*row, 0, 1, 0.15f));
        sequence->Insert(at, MarbolenTween::PosYFromTo(*row, 30, 0, 0.25f, Ease::OutBack));
        at += 0.08f;
    }
}

void EquipGearScreen::ShowRune() {
    const GearPtr& rune = Data()->OpenToGear;
    MustQ(*this, "drawer-content")
        .InlineStyle()
        .SetVisibility(rune ? toolkit::Visibility::Visible : toolkit::Visibility::Hidden);
    if (!rune) return;
    // The stat, the set and the buttons are drawn from this one snapshot, so they agree with each
    // other.
    const auto now = rune->Now();
    MustQ<HeroDetailsGearHeader>(*this).SetData(*rune);
    WriteText(*this, "description", now->Presentable.Description);
    ShowMainStat(*now);
    ShowSubStats(MustQ(*this, "sub-stat-row-container"), *rune);
    ShowSet(*now);
    ShowButtons(*now);

    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // The wearer can be this hero or another one. If no character is found, the part is hidden.
    const auto wearer = roster ? roster->TryGetCharacter(now->Equip.EquipId) : nullptr;
    auto& equippedBy = MustQ<EquippedBy>(*this);
    SetVisible(&equippedBy, wearer != nullptr);
    if (wearer) equippedBy.SetData(*wearer);
}

void EquipGearScreen::ShowMainStat(const RuneValues& rune) {
    Element& part = MustQ(*this, "main-stat-delta");
    SetVisible(&part, !rune.Stats.empty());
    if (rune.Stats.empty()) return;
    const auto& stat = rune.Stats.front();
    StatDeltaData data = StatDeltaData::CreateStatDeltaData(stat);
    // The icon stands for the selected socket and not for the stat.
    data.StatIconAddress = HeroClassUtility::GetHeroClassIconAddress(Data()->OpenToClass);
    const GearPtr worn = RuneIn(Data()->OpenToClass, *Data()->HeroData->Now());
    const auto stats = worn ? worn->Now()->Stats : std::vector<heroes::GearStatValue>();
    // A difference is shown only if both runes have the same main stat with unequal totals.
    // Selecting 120 while wearing 100 gives +20, and selecting the worn rune itself gives none.
    // Different stats have no meaningful difference, so they are left without one.
    if (!stats.empty() && stats.front().StatId() == stat.StatId() &&
        stats.front().Total != stat.Total) {
        data.StatDelta = (stat.Total - stats.front().Total).ToFloat();
    }
    MustQ<StatElement>(part).SetData(data);
    MustQ<StatDelta>(part).SetData(data);
}

void EquipGearScreen::ShowSet(const RuneValues& rune) {
    const bool hasSet = rune.Template->has_gear_set();
    MustQ(*this, "drawer__set-bonus").EnableClass("has-set-bonus", hasSet);
    SetVisible(Q("no-bonus-label"), !hasSet);
    Element& list = MustQ(*this, "set-bonus-list");
    // The list is emptied before the early return, or a rune without a set would keep the rows of
    // the previous one.
    list.Clear();
    if (!hasSet) return;
    const auto& set = rune.Template->gear_set();
    const auto hero = Data()->HeroData->Now();
    const auto worn = std::ranges::find(hero->EquippedGearSets, set.i_d(),
                                        [](const auto& each) { return each.Data->i_d(); });
    // The count covers what the hero wears now. A selected rune that isn't worn doesn't add to it,
    // and a set of which the hero wears nothing counts as 0.
    const int pieces = worn == hero->EquippedGearSets.end() ? 0 : worn->EquippedPieces;
    for (const auto& tier : set.tiers()) {
        AddInstance<RuneSetBonusRow>(list).SetData(GearUtils::BonusOf(set, tier, pieces));
    }
}

void EquipGearScreen::ShowButtons(const RuneValues& rune) {
    const std::string& wearer = rune.Equip.EquipId;
    // The three labels match EquipOrUnequip, which sends the same equip message for a free rune
    // and for one that another hero wears.
    MustQFromInstance<StandardButton>(*this, "equipButton")
        .GetOrCreateData()
        ->SetLabelText(wearer.empty()                     ? SpecialMovesStrings::Equip
                       : wearer == Data()->HeroData->ID() ? CommonStrings::UnequipText
                                                          : CommonStrings::Swap);
    const bool canRise = rune.LevelXP.Level < rune.LevelProfile->max_level();
    const auto upgrade =
        MustQFromInstance<StandardButton>(*this, "upgradeButton").GetOrCreateData();
    upgrade->SetLabelText(canRise ? CommonStrings::UpgradeText : CommonStrings::SalvageText);
    upgrade->SetIsEnabled(canRise);
}

base::Task<> EquipGearScreen::EquipOrUnequip() {
    const GearPtr rune = Data()->OpenToGear;
    if (!rune) return {};
    const std::string& hero = Data()->HeroData->ID();
    // The decision rests on the rune's state at the time of the press and not on the button's
    // label.
    if (rune->Now()->Equip.EquipId == hero) {
        return GameUIManager::Ask(TrovGearUnequipMessage(rune->ID(), hero));
    }
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Summons_Open");
    return GameUIManager::Ask(TrovGearEquipMessage(rune->ID(), hero, Data()->OpenToClass));
}

}  // namespace ui
