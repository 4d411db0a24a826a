/*
 * Finds the runes in a hero's sockets, watches the player's gear for the loss of one rune, and
 * fills a list with what a rune gives besides its main stat. RunesOf asks RuneIn about each socket
 * and drops the nulls, so its result may be shorter than the table of sockets. ShowSubStats
 * empties its list before filling it and can therefore be called again whenever the rune or the
 * previewed level changes.
 */
#include "screens/herodetails/Runes.h"

#include "heroes/gears/GearsManager.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/texts/GearUtils.h"

namespace ui {

namespace {

void AddText(toolkit::Element& row, const char* type, const std::string& text) {
    const auto label = std::make_shared<toolkit::Label>(text);
    label->AddClass(type);
    row.Add(label);
}

toolkit::Element& AddRow(toolkit::Element& list, const char* type) {
    const auto row = std::make_shared<toolkit::Element>();
    row->AddClass("substat-row");
    row->AddClass(type);
    list.Add(row);
    return *row;
}

}  // namespace

base::Subscription OnceGone(const heroes::GearPtr& rune, std::function<void()> gone) {
    const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>();
    // Without a manager there is nothing to watch: the subscription is empty and `gone` is not
    // called.
    if (!gears) return {};
    const auto has = [id = rune->ID()](const heroes::GearsManager::Gears& all) {
        return std::ranges::any_of(all, [&](const auto& each) { return each->ID() == id; });
    };
    // The check runs on each list that is published, so `gone` has to tolerate repeated calls
    // while the subscription lives. The lambda holds just the ID and not the rune itself.
    return gears->GearsAsObservable().Subscribe([has, gone = std::move(gone)](const auto& all) {
        if (!has(all)) gone();
    });
}

heroes::GearPtr RuneIn(const std::string& socket, const heroes::CharacterValues& hero) {
    const auto found = hero.EquippedGears.find(socket);
    return found == hero.EquippedGears.end() ? nullptr : found->second;
}

std::vector<heroes::GearPtr> RunesOf(const heroes::CharacterValues& hero) {
    std::vector<heroes::GearPtr> runes;
    for (const RuneSocket& socket : RuneSockets) {
        if (auto rune = RuneIn(socket.Id, hero)) runes.push_back(std::move(rune));
    }
    return runes;
}

void ShowSubStats(toolkit::Element& list, const heroes::GearWithState& rune, int newLevel) {
    list.Clear();
    const auto now = rune.Now();
    if (RarityOf(now->Template->presentables()) == Rarity::T1) {
        return AddText(list, "no-substat", RuneStrings::NoAdditionalEffects);
    }
    // Index 0 holds the main stat, which is shown elsewhere.
    for (size_t i = 1; i < now->Stats.size(); ++i) {
        toolkit::Element& row = AddRow(list, "stat");
        AddText(row, "text", Name(now->Stats[i].StatType->presentable()));
        AddText(row, "number", GearUtils::TextOf(now->Stats[i]));
    }
    for (const auto& event : now->LevelProfile->levels()) {
        // With a rune at level 3 and a `newLevel` of 6, an event at level 3 is skipped, one at 6
        // appears as unlocked and one at 9 as locked.
        if (event.level() <= now->LevelXP.Level) continue;
        if (event.level() <= newLevel) {
            AddText(AddRow(list, "new"), "text", RuneStrings::Unlocked);
            continue;
        }
        toolkit::Element& row = AddRow(list, "locked");
        const auto icon = std::make_shared<toolkit::Element>();
        icon->AddClass("locked-icon");
        row.Add(icon);
        AddText(row, "locked-text",
                StringUtils::Format(RuneStrings::ReachLvlUnlock, event.level()));
    }
}

}  // namespace ui
