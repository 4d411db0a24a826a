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

/// One place of a team: a hero, its template, two special moves and their levels. Each choice
/// decides what the next one offers. Main thread.
class CharacterOptions {
public:
    using DebugFightCharacter = ui::TrovStartDebugFightMessage::DebugFightCharacter;

    /// "Left" and "Main", say.
    CharacterOptions(const std::string& side, const std::string& slot);

    void Build(toolkit::Element& parent);
    /// Offers all heroes that the player's data has now.
    void OfferHeroes() { _heroes.OnNext(AllHeroes()); }
    void ClearPrefStore();

    /// Null while no template is chosen.
    std::shared_ptr<const DebugFightCharacter> Fighter() const;
    /// The hero that was picked once and is no longer offered; empty where there is none.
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

/// The two fighters of a side and, on the right, the opponent that the computer plays. Main thread.
class TagTeamOptionsBuilder {
public:
    /// "Left" or "Right".
    explicit TagTeamOptionsBuilder(const std::string& side);

    void Build(toolkit::Element& parent);
    /// For the player who is logged in now.
    void OnLogin();
    void ClearPrefStore();

    ui::TrovStartDebugFightMessage::DebugFightTeam Team() const;
    /// Whether there is somebody to begin.
    bool IsMainCharacterValid() const { return _main.Fighter() != nullptr; }
    /// What the developer should know of his picks; empty where all is well.
    std::string Problem() const;

private:
    struct AIProfile {
        std::string ID, Name;
    };

    const std::string _side;
    CharacterOptions _main, _bench;
    std::string _aiProfileId;
    const base::BehaviorSubject<std::vector<AIProfile>> _aiProfiles;
    base::DisposableCollection _changes;  // of the data since the last login
};

}  // namespace devtools
