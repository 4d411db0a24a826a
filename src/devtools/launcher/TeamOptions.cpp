/*
 * Offers the fighters of both teams and turns the choices into the teams of a debug fight. A
 * fighter's lists form a chain: the hero row feeds `_templates`, the template row sets template
 * and look and feeds `_specialMoves`, and that list feeds both special move rows. Automatic
 * selections pass through the chain as well, so offering the heroes again refreshes all of it.
 * Choices are saved under keys for each side and slot, while `_fighter` holds the current values
 * that `Team` copies.
 */
#include "devtools/launcher/TeamOptions.h"

#include <map>

#include "base/Text.h"
#include "devtools/launcher/OptionRow.h"
#include "game/client/ZEK.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "platform/catalogs/AIProfilesManager.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"
#include "ui/core/strings/SortByText.h"

namespace devtools {

using engine::Preferences::DeleteKey;
using engine::Preferences::GetString;
using engine::Preferences::SetString;
using heroes::CharactersManager;

namespace {

// `NoneID` marks the option for no choice in lists and preferences. `_fighter` gets an empty
// string in its place.
constexpr const char *NoneName = "None", *NoneID = "n/a";

// Preference keys of a fighter: the part between its slot and its side.
constexpr const char *CharacterKey = "_character_name_", *TemplateKey = "_character_template_",
                     *CharacterCosmeticKey = "_character_cosmetic_",
                     *PrimarySpecialKey = "_character_primary_special_",
                     *PrimarySpecialLevelKey = "_character_primary_special_level_",
                     *SecondarySpecialKey = "_character_secondary_special_",
                     *SecondarySpecialLevelKey = "_character_secondary_special_level_",
                     *LevelKey = "_character_level_",
                     *SigAbilityLevelKey = "_character_signature_level_";

/// Returns 1 for anything but a positive number.
int32_t LevelOf(const std::string& text) {
    // Text such as "abc" doesn't parse and becomes 1, "-5" is raised to 1, and " 12 " is trimmed
    // and gives 12.
    return std::max(1, base::ParseNumber<int32_t>(base::Trim(text)).value_or(1));
}

/// Empty before the login.
CharactersManager::Templates Templates() {
    const auto* const manager = game::FindManager<CharactersManager>();
    // With an empty map, each of the lists built from it holds just "None".
    return manager ? manager->TemplateMap() : CharactersManager::Templates();
}

}  // namespace

bool CharacterOptions::Option::IsNone() const { return TemplateID == NoneID; }
CharacterOptions::Option CharacterOptions::Option::None() { return {NoneName, NoneID, {}}; }

CharacterOptions::CharacterOptions(const std::string& side, const std::string& slot)
    : _side(side), _slot(slot) {}

std::string CharacterOptions::Key(const char* infix) const {
    // For the side "Left" and the slot "Main", `LevelKey` gives "last_main_character_level_left".
    // A change to this format would orphan the choices that are already saved.
    return "last_" + base::ToLowerAscii(_slot) + infix + base::ToLowerAscii(_side);
}

void CharacterOptions::Build(toolkit::Element& parent) {
    toolkit::Element& fighter = ui::AddInstance(parent, "LauncherFighter");
    ui::WriteText(fighter, "heading", _side + " Team – " + _slot);
    CreateDropDownWithLabelFor<Option>(ui::MustQ(fighter, "Character"),
                                       {"Character",
                                        {{Key(CharacterKey), &Option::DisplayName}},
                                        _heroes,
                                        &Option::DisplayName,
                                        [this](const Option& hero, bool isUserSelection) {
                                            // Choosing no hero also saves that no template is
                                            // wanted; otherwise the old template would return with
                                            // its hero. This has to happen before the templates
                                            // are offered, since their row reads the preference at
                                            // that moment. Switching to another hero saves no
                                            // template, so the earlier one comes back when its
                                            // hero is chosen again.
                                            if (isUserSelection && hero.IsNone())
                                                SetString(Key(TemplateKey), NoneID);
                                            _templates.OnNext(TemplatesOf(hero));
                                        }});
    // A template and its looks share one template ID, so the saved entry is found only if the
    // cosmetic matches too.
    CreateDropDownWithLabelFor<Option>(
        ui::MustQ(fighter, "Template"),
        {"Template",
         {{Key(TemplateKey), &Option::TemplateID}, {Key(CharacterCosmeticKey), &Option::Cosmetic}},
         _templates,
         &Option::DisplayName,
         [this](const Option& chosen, bool) {
             _fighter.TemplateID = chosen.IsNone() ? "" : chosen.TemplateID;
             _fighter.Cosmetic = chosen.Cosmetic;
             // Also runs for automatic selections, so the offered moves belong to the template
             // that is shown. For "None" the list shrinks to "None".
             _specialMoves.OnNext(SpecialMovesOf(chosen));
         }});
    // Both rows share one list but have their own key and target. `move` refers to a member of
    // `_fighter`, so this object must stay in place while the rows exist. The default is named
    // because "None" comes last in this list, while the other lists have it first.
    const auto addMove = [&](const char* name, const char* label, const char* infix,
                             std::string& move) {
        CreateDropDownWithLabelFor<Option>(ui::MustQ(fighter, name),
                                           {label,
                                            {{Key(infix), &Option::TemplateID}},
                                            _specialMoves,
                                            &Option::DisplayName,
                                            [&move](const Option& chosen, bool) {
                                                move = chosen.IsNone() ? "" : chosen.TemplateID;
                                            },
                                            NoneName});
    };
    addMove("PrimarySpecial", "Primary Special", PrimarySpecialKey, _fighter.SuperMove1);
    addMove("SecondarySpecial", "Secondary Special", SecondarySpecialKey, _fighter.SuperMove2);
    AddLevel(ui::MustQ(fighter, "PrimarySpecialLevel"), "Level", PrimarySpecialLevelKey,
             _fighter.SuperMove1Level);
    AddLevel(ui::MustQ(fighter, "SecondarySpecialLevel"), "Level", SecondarySpecialLevelKey,
             _fighter.SuperMove2Level);
    AddLevel(ui::MustQ(fighter, "Level"), "Level (1 to 100)", LevelKey, _fighter.Level);
    AddLevel(ui::MustQ(fighter, "OversurgeLevel"), "Oversurge", SigAbilityLevelKey,
             _fighter.SigAbilityLevel);
}

void CharacterOptions::AddLevel(toolkit::Element& row, const char* label, const char* infix,
                                int32_t& level) {
    // Set here because the text field doesn't report its initial text.
    level = LevelOf(GetString(Key(infix)));
    // The text is saved as typed, while `level` gets the parsed number: "abc" is saved unchanged,
    // counts as 1 and appears as "1" the next time. The field is remembered so that
    // `ClearPrefStore` can reset it.
    _levels.push_back(&CreateTextFieldWithLabel(row, label, 4, std::to_string(level),
                                                [&level, key = Key(infix)](const auto& text) {
                                                    level = LevelOf(text);
                                                    SetString(key, text);
                                                }));
}

CharacterOptions::Options CharacterOptions::AllHeroes() {
    std::map<std::string, Option> heroes;  // each hero is named by its first template
    for (const auto& hero : Templates().Entities()) {
        // In this list `TemplateID` holds the hero's name key rather than the ID of a template.
        // `TemplatesOf` relies on that when it compares the two.
        heroes.try_emplace(hero->name_key(), Option{Name(*hero), hero->name_key(), {}});
    }
    Options options;
    for (const auto& [key, option] : heroes) options.push_back(option);
    ui::SortByText(options, [](const Option& option) { return option.TemplateID; });
    // Inserted after sorting so that it stays in front, where it is the fallback if no saved hero
    // matches.
    options.insert(options.begin(), Option::None());
    return options;
}

CharacterOptions::Options CharacterOptions::TemplatesOf(const Option& hero) {
    Options options;
    for (const auto& variant : Templates().Entities()) {
        if (variant->name_key() != hero.TemplateID) continue;
        const std::string &id = variant->i_d(), name = Name(*variant);
        // The entry without a cosmetic stands for the plain template; the looks follow as further
        // entries with the same template ID.
        options.push_back({name, id, {}});
        const auto looks =
            game::ManagerOf<CharactersManager>().GetCosmeticItemsByCharacterTemplateId(id);
        for (const auto& look : looks) {
            const std::string lookName = look.Item->Name();
            // Options need different texts. For a template "Ace", a look "Red" is shown as "Ace,
            // Red", but a look that is also called "Ace" is shown with its ID instead.
            options.push_back(
                {name + ", " + (lookName == name ? look.ID() : lookName), id, look.ID()});
        }
    }
    // Sorting by template ID keeps a template and its looks together, whatever their names are.
    ui::SortByText(options, [](const Option& option) { return option.TemplateID; });
    options.insert(options.begin(), Option::None());
    return options;
}

CharacterOptions::Options CharacterOptions::SpecialMovesOf(const Option& chosen) {
    Options options;
    if (const auto hero = Templates().Find(chosen.TemplateID)) {
        // An option has no field for the energy cost, so this map carries it to the sort below.
        // Each option's ID is entered before the option is added, so `at` finds it.
        std::map<std::string, std::string> costs;
        for (const auto& move : hero->special_moves()) {
            const std::string cost = std::to_string(move.energy_cost());
            costs[move.special_move_i_d()] = cost;
            options.push_back({Name(move) + " (" + cost + ")", move.special_move_i_d(), {}});
        }
        ui::SortByText(options, [&](const Option& move) { return costs.at(move.TemplateID); });
    }
    options.push_back(Option::None());
    return options;
}

void CharacterOptions::ClearPrefStore() {
    // Must come before the deletion: each change handler sets its level to 1 but also saves the
    // text "1", and the loop below removes that again.
    for (toolkit::TextField* const level : _levels) level->SetValue("1");
    for (const char* const infix : {CharacterKey, TemplateKey, CharacterCosmeticKey,
                                    PrimarySpecialKey, PrimarySpecialLevelKey, SecondarySpecialKey,
                                    SecondarySpecialLevelKey, LevelKey, SigAbilityLevelKey}) {
        DeleteKey(Key(infix));
    }
    // With the keys gone, offering the same heroes again makes the row fall back to "None", which
    // then passes on to the templates and moves.
    _heroes.OnNext(_heroes.Value());
}

std::shared_ptr<const CharacterOptions::DebugFightCharacter> CharacterOptions::Fighter() const {
    // Null stands for an empty place in the team. Otherwise the caller gets a copy, which later
    // changes of the options don't touch.
    if (_fighter.TemplateID.empty()) return nullptr;
    return std::make_shared<const DebugFightCharacter>(_fighter);
}

// The row falls back to another option without saving it, so the preference still names the hero
// that was picked. If "Ace" is saved and only "None" and "Bolt" are offered, the result is "Ace".
// Nothing counts as lost while no hero is saved or the list is empty.
std::string CharacterOptions::LostHero() const {
    const std::string picked = GetString(Key(CharacterKey));
    const auto heroes = _heroes.Latest();
    const bool isOffered =
        picked.empty() || heroes->empty() ||
        std::ranges::find(*heroes, picked, &Option::DisplayName) != heroes->end();
    return isOffered ? "" : picked;
}

// The side and slot names appear in headings and also become part of the preference keys, so
// renaming them loses saved choices.
TagTeamOptionsBuilder::TagTeamOptionsBuilder(const std::string& side)
    : _side(side), _main(side, "Main"), _bench(side, "Bench") {}

void TagTeamOptionsBuilder::Build(toolkit::Element& parent) {
    _main.Build(parent);
    _bench.Build(parent);
    if (_side == "Left") return;  // this team is played by the developer
    // Saves the empty ID as "None", which keeps a deliberate choice apart from an empty
    // preference.
    const auto stored = [](const AIProfile& profile) {
        return profile.ID.empty() ? NoneName : profile.ID;
    };
    AddDropDown<AIProfile>(parent, "TeamAI",
                           {"Team AI",
                            {{"last_ai_" + base::ToLowerAscii(_side), stored}},
                            _aiProfiles,
                            &AIProfile::Name,
                            [this](const AIProfile& profile, bool) { _aiProfileId = profile.ID; }});
}

void TagTeamOptionsBuilder::OnLogin() {
    // Drops the subscriptions of an earlier login, so that a change isn't handled twice.
    _changes.Clear();
    const auto offerHeroes = [this] {
        _main.OfferHeroes();
        _bench.OfferHeroes();
    };
    const auto& heroes = game::ManagerOf<CharactersManager>();
    _changes.Add(heroes.TemplateMapAsObservable().Subscribe(offerHeroes));
    // Looks are entries in the template lists, so a change of the cosmetic items has to offer the
    // heroes again too. The first value is left out.
    _changes.Add(heroes.CosmeticItemsAsObservable().Skip(1).Subscribe(offerHeroes));
    using platform::AIProfilesManager;
    _changes.Add(game::ManagerOf<AIProfilesManager>().AIProfilesAsObservable().Subscribe(
        [this](const AIProfilesManager::Profiles& profiles) {
            // The entry without an ID comes first, so it is selected as long as no saved profile
            // matches.
            std::vector<AIProfile> options = {{"", NoneName}};
            for (const auto& profile : profiles.Entities()) {
                options.push_back({profile->i_d(), Name(*profile)});
            }
            _aiProfiles.OnNext(options);
        }));
}

void TagTeamOptionsBuilder::ClearPrefStore() {
    _main.ClearPrefStore();
    _bench.ClearPrefStore();
    DeleteKey("last_ai_" + base::ToLowerAscii(_side));
}

ui::TrovStartDebugFightMessage::DebugFightTeam TagTeamOptionsBuilder::Team() const {
    return {_aiProfileId, _main.Fighter(), _bench.Fighter()};
}

std::string TagTeamOptionsBuilder::Problem() const {
    // Lost heroes are reported first, the main one before the one on the bench, because the
    // general message below wouldn't explain why a choice has vanished. An empty bench is no
    // problem, but a lost hero on it is.
    for (const CharacterOptions* const place : {&_main, &_bench}) {
        if (const std::string hero = place->LostHero(); !hero.empty()) {
            return _side + " team: " + hero + " no longer exists";
        }
    }
    return IsMainCharacterValid() ? "" : _side + " team: choose a character and a template";
}

}  // namespace devtools
