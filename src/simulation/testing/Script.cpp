/*
 * Runs a text script against the simulation and checks what comes out. Parser turns the file into
 * a config, inputs by tick and the expected text. RunOnce plays the script and collects a checksum
 * per tick and the shown events as lines. CheckScript plays it once plainly and once with
 * mispredicted ticks and rollbacks, requires both runs to agree, and only then compares the plain
 * run with the expected text or, on request, writes it to the file.
 */
#include "simulation/testing/Script.h"

#include <cstdlib>
#include <map>
#include <set>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "simulation/core/Commands.h"
#include "simulation/core/Events.h"
#include "simulation/core/Rules.h"
#include "simulation/core/Simulation.h"

namespace simulation {

namespace {

struct Script {
    std::shared_ptr<RuntimeConfigBase> Config;
    std::map<int, TickInput> Inputs;  // by tick; buttons stay pressed until the next entry
    int Ticks = 0;
    // Names of the event types to print; empty means that events of all types are printed.
    std::set<std::string, std::less<>> Shown;
    // Includes the expect line and its line break, so Setup followed by an answer is again a
    // complete script.
    std::string Setup;     // the text up to `expect`
    std::string Expected;  // the text below it
};

// Good for one Parse call, since the finished script is moved out of the parser. The rules and
// assets are held by reference and must outlive it.
class Parser {
public:
    Parser(const GameRules& rules, AssetDatabase& assets) : _rules(rules), _assets(assets) {}

    Script Parse(const std::string& text) {
        _script.Config = _rules.CreateRuntimeConfig();
        size_t at = 0;
        int number = 0;
        while (at < text.size()) {
            // If no line break is left, find returns npos and the line reaches to the end of the
            // text. For "run 5" without a line break, end is 5 and the next start is 6, which ends
            // the loop.
            const size_t end = std::min(text.find('\n', at), text.size());
            const std::string line(base::Trim(std::string_view(text).substr(at, end - at)));
            at = end + 1;
            ++number;
            if (line == "expect") break;
            try {
                if (!line.empty() && line[0] != '#') ParseLine(line);
            } catch (const std::exception& error) {
                // The number counts from 1 and includes blank lines and comments, so it matches
                // what an editor shows.
                throw base::FormatError("Line " + std::to_string(number) + ": " + error.what());
            }
        }
        _script.Setup = text.substr(0, at);
        // The start may lie one past the size when the expect line has no line break, and substr
        // would throw there.
        _script.Expected = at < text.size() ? text.substr(at) : "";
        return std::move(_script);
    }

private:
    void ParseLine(std::string_view line) {
        // Cuts the first word off the captured line, so each call changes what the later code sees
        // as the rest.
        const auto next = [&line] {
            const size_t blank = std::min(line.find(' '), line.size());
            const std::string_view word = line.substr(0, blank);
            line = base::Trim(line.substr(blank));
            return std::string(word);
        };
        const std::string word = next();
        if (word == "config") {
            Read(line, _script.Config->Class(), _script.Config.get());
        } else if (word == "run") {
            _script.Ticks = base::ParseNumber<int>(line).value();
        } else if (word == "show") {
            while (!line.empty()) _script.Shown.insert(next());
        } else if (word == "player") {
            const int player = base::ParseNumber<int>(next()).value();
            std::shared_ptr<RuntimePlayerBase> data = _rules.CreateRuntimePlayer();
            Read(line, data->Class(), data.get());
            // Players join in tick 1. An index outside the player array throws here, and Parse
            // adds the line number to the error.
            _script.Inputs[1].Players.at(player).Added = std::move(data);
            // Only ever raises the count: player 1 needs at least 2 players, while a larger
            // configured count stays.
            _script.Config->PlayerCount = std::max(_script.Config->PlayerCount, player + 1);
        } else {
            ParseInput(base::ParseNumber<int>(word).value(), next(), next(), line);
        }
    }

    // Lines for the same tick share one entry, so they add up. Buttons are copied when the entry
    // is created: with entries at 10 and 20, a new one at 15 starts with those of 10. A line for
    // an earlier tick that follows later in the script does not change entries that already exist.
    void ParseInput(int tick, const std::string& kind, const std::string& player,
                    std::string_view rest) {
        if (!_script.Inputs.contains(tick)) {
            // Buttons that were pressed before stay pressed.
            const auto after = _script.Inputs.upper_bound(tick);
            TickInput input;
            if (after != _script.Inputs.begin()) {
                for (int i = 0; i < PLAYER_COUNT; ++i) {
                    input.Players[i].Buttons = std::prev(after)->second.Players[i].Buttons;
                }
            }
            _script.Inputs[tick] = input;
        }
        TickInput::Player& input =
            _script.Inputs[tick].Players.at(base::ParseNumber<int>(player).value());
        if (kind == "buttons") {
            // The line replaces the whole set, so a line without names releases all buttons of
            // this player.
            input.Buttons = InputButtons::None;
            for (const std::string_view name : base::Split(rest, ' ')) {
                if (name.empty()) continue;
                InputButtons button;
                base::ReadJson(base::Json(name), button);
                input.Buttons = input.Buttons | button;
            }
        } else if (kind == "command") {
            const size_t blank = std::min(rest.find(' '), rest.size());
            std::shared_ptr<Command> command = _rules.Commands().Make(rest.substr(0, blank));
            if (!command) throw base::FormatError("no such command");
            // The JSON is optional; without it the command keeps the values it was created with.
            if (blank < rest.size()) Read(rest.substr(blank), command->Class(), command.get());
            input.Command = std::move(command);
        } else {
            throw base::FormatError("expected buttons or command");
        }
    }

    void Read(std::string_view text, const base::TypeInfo& type, void* value) {
        // The callback lets the asset database handle parts of the value that refer to assets,
        // which plain JSON reading cannot resolve.
        base::ReadJson(base::ParseJson(text), type, value,
                       [this](const base::TypeInfo& inner, const base::Json& json, void* part) {
                           return _assets.ReadReference(inner, json, part);
                       });
    }

    const GameRules& _rules;
    AssetDatabase& _assets;
    Script _script;
};

/// Returns the input of a tick. Commands and new players are included only in the tick for which
/// they are specified.
TickInput InputOf(const Script& script, int tick) {
    // With entries at 1 and 10, tick 12 takes the buttons of 10 without its commands, and tick 10
    // takes that entry whole.
    const auto after = script.Inputs.upper_bound(tick);
    if (after == script.Inputs.begin()) return {};
    const auto& [from, input] = *std::prev(after);
    TickInput result = input;
    for (auto& player : result.Players) {
        if (from == tick) continue;
        player.Command = nullptr;
        player.Added = nullptr;
    }
    return result;
}

/// Replaces entities by names. The index of an entity depends on all entities created before it,
/// whereas its name depends only on the events that are shown.
class EntityNames {
public:
    std::string Replace(std::string text) {
        static constexpr std::string_view kBegin = "{Index: ";
        // The search resumes at the same position after a replacement. This ends because neither
        // "#1" nor "none" contains the search text.
        for (size_t at = text.find(kBegin); at != text.npos; at = text.find(kBegin, at)) {
            const size_t end = text.find('}', at) + 1;
            const std::string entity = text.substr(at, end - at);
            // Names follow the order of first appearance. If {Index: 57, Version: 2} is the first
            // entity shown, it becomes #1 wherever it recurs, and the same index with another
            // version gets a new name. Position 0 is taken by the null entity, which prints as
            // none.
            const auto number = std::ranges::find(_entities, entity) - _entities.begin();
            if (number == std::ssize(_entities)) _entities.push_back(entity);
            text.replace(at, end - at, number ? "#" + std::to_string(number) : "none");
        }
        return text;
    }

private:
    std::vector<std::string> _entities{"{Index: 0, Version: 0}"};
};

struct Run {
    std::string Answer;
    std::vector<uint64_t> Checksums;
};

Run RunOnce(const GameRules& rules, AssetDatabase& assets, const Script& script,
            bool withRollback) {
    constexpr int kUpdateRate = 60;
    constexpr int kPredicted = 3;

    Simulation simulation(rules, assets, script.Config, kUpdateRate);
    Frame frame(simulation.Context());
    Frame predicted(simulation.Context());
    Run run;
    EntityNames names;
    auto& events = simulation.Context().Events;

    simulation.Start(frame);
    for (int tick = 1; tick <= script.Ticks; ++tick) {
        if (withRollback) {
            // Prediction works on a copy, so wrong inputs cannot reach the real frame directly.
            // What they leave behind in state shared through the context shows up as a different
            // checksum or event.
            predicted.CopyFrom(frame);
            for (int i = 0; i < kPredicted; ++i) {
                // Wrong on purpose: the players will press other buttons than these.
                TickInput wrong = InputOf(script, tick + i);
                for (auto& player : wrong.Players) {
                    // Flips the buttons by the low seven bits of the tick; tick 5 flips bits 0 and
                    // 2. Since only Buttons is given, commands and joining players are dropped
                    // from the prediction as well.
                    player = {.Buttons = static_cast<InputButtons>(
                                  static_cast<int>(player.Buttons) ^ (tick & 127))};
                }
                simulation.Tick(predicted, wrong, false);
            }
            // Events of predicted ticks must not enter the answer, or the two runs would differ in
            // their text.
            events.clear();
            simulation.RolledBack(frame);
        }
        const TickInput input = InputOf(script, tick);
        simulation.Tick(frame, input, true);
        run.Checksums.push_back(frame.Checksum());
        for (const auto& event : events) {
            const base::TypeInfo& type = event->Class();
            // Hidden events are skipped before Replace, so their entities do not use up names.
            if (!script.Shown.empty() && !script.Shown.contains(type.Name)) continue;
            run.Answer += std::to_string(event->Tick) + " " + type.Name + " " +
                          names.Replace(base::TextOf(type, event.get())) + "\n";
        }
        events.clear();
    }
    // A script without expected text gets the checksum line, and one whose expected text has no
    // checksum is compared by its events alone.
    if (script.Expected.empty() || script.Expected.find("checksum") != std::string::npos) {
        char text[40];
        // The text needs 27 characters with its terminator: 9 for the label and blank, 16 digits
        // and the line break.
        std::snprintf(text, sizeof(text), "checksum %016llX\n",
                      static_cast<unsigned long long>(frame.Checksum()));
        run.Answer += text;
    }
    return run;
}

// Returns an empty string if the texts agree. A missing line counts as an empty one, so an extra
// line break at the end makes no difference.
std::string FirstDifference(const std::string& expected, const std::string& answer) {
    const auto expectedLines = base::Split(expected, '\n');
    const auto lines = base::Split(answer, '\n');
    for (size_t i = 0; i < std::max(expectedLines.size(), lines.size()); ++i) {
        const std::string_view wanted = i < expectedLines.size() ? expectedLines[i] : "";
        const std::string_view got = i < lines.size() ? lines[i] : "";
        if (wanted != got) {
            return "expected: " + std::string(wanted) + "\n     got: " + std::string(got) + "\n";
        }
    }
    return "";
}

}  // namespace

// An empty result means success; otherwise the text describes the first problem found.
std::string CheckScript(const GameRules& rules, AssetDatabase& assets,
                        const std::filesystem::path& file) {
    const Script script = Parser(rules, assets).Parse(base::ReadFile(file));
    const Run plain = RunOnce(rules, assets, script, false);
    const Run rolledBack = RunOnce(rules, assets, script, true);
    // Both runs have one checksum per tick, so the index fits both lists, and index 0 is tick 1.
    for (size_t i = 0; i < plain.Checksums.size(); ++i) {
        if (plain.Checksums[i] != rolledBack.Checksums[i]) {
            return "Tick " + std::to_string(i + 1) + " comes out differently after a rollback";
        }
    }
    // Needed besides the checksums, because events are not compared by them.
    if (plain.Answer != rolledBack.Answer) {
        return "After rollbacks other events: " + FirstDifference(plain.Answer, rolledBack.Answer);
    }
    // Comes after the rollback checks, so a result that changes under rollback is not written to
    // the file. Only the presence of the variable counts; setting it to 0 also updates.
    if (std::getenv("UPDATE_SCRIPTS")) {
        base::WriteFile(file, script.Setup + plain.Answer);
        return "";
    }
    const std::string difference = FirstDifference(script.Expected, plain.Answer);
    if (difference.empty()) return "";
    return difference + "If this is right, run the test with UPDATE_SCRIPTS=1.";
}

}  // namespace simulation
