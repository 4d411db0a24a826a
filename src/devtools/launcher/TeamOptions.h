#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "devtools/launcher/LauncherPicks.h"

namespace toolkit {
class Element;
class TextField;
}  // namespace toolkit

namespace devtools {

/// The options for one member of a team: the hero, its template, two special moves and their
/// levels. Each choice determines the options of the next. Main thread.
class CharacterOptions {
public:
    using DebugFightCharacter = ui::TrovStartDebugFightMessage::DebugFightCharacter;

    /// For example "Left" and "Main".
    CharacterOptions(const std::string& side, const std::string& slot);

    void Build(toolkit::Element& parent);
    /// Offers all heroes in the player's current data.
    void OfferHeroes() { _heroes.OnNext(AllHeroes()); }
    void ClearPrefStore();

    /// Null while no template is selected.
    std::shared_ptr<const DebugFightCharacter> Fighter() const;
    /// Returns the saved hero if it is no longer offered, or an empty string.
    std::string LostHero() const;

private:
    struct Option {
        std::string DisplayName;
        std::string TemplateID;  ///< or the hero's key, or the special move's id
        std::string Cosmetic;

        bool IsNone() const;
        static Option None();
    };
    using Options = std::vector<Option>;

    std::string Key(const char* infix) const;
    void AddLevel(toolkit::Element& row, const char* label, const char* infix, int32_t& level);
    static Options AllHeroes();
    static Options TemplatesOf(const Option& hero);
    static Options SpecialMovesOf(const Option& chosen);

    const std::string _side, _slot;
    DebugFightCharacter _fighter;
    std::vector<toolkit::TextField*> _levels;
    const base::BehaviorSubject<Options> _heroes, _templates, _specialMoves;
};

/// The options for one team: its two fighters and, on the right side, the AI that controls the
/// opponent. Main thread.
class TagTeamOptionsBuilder {
public:
    /// "Left" or "Right".
    explicit TagTeamOptionsBuilder(const std::string& side);

    void Build(toolkit::Element& parent);
    /// Offers the options of the newly logged-in player.
    void OnLogin();
    void ClearPrefStore();

    ui::TrovStartDebugFightMessage::DebugFightTeam Team() const;
    /// True if a main fighter is selected.
    bool IsMainCharacterValid() const { return _main.Fighter() != nullptr; }
    /// Describes a problem with the current choices; empty if there is none.
    std::string Problem() const;

private:
    struct AIProfile {
        std::string ID, Name;
    };

    const std::string _side;
    CharacterOptions _main, _bench;
    std::string _aiProfileId;
    const base::BehaviorSubject<std::vector<AIProfile>> _aiProfiles;
    // renewed by each login
    base::DisposableCollection _changes;
};

}  // namespace devtools
