/*
 * Builds the panel of fight controls and turns presses into requests to the running fight. The
 * team buttons and the scripts work through commands, while the touch switch sets a flag on the
 * input object and the desync button sets a variable on the session. The panel is filled on
 * construction and again when a fight starts. Actions on the fight look it up at the moment of the
 * press, so the widgets keep no pointer to a session that may have ended.
 */
#include "devtools/debuglayer/ControlsPanel.h"

#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/debuglayer/DebugScripts.h"
#include "engine/audio/AudioEngine.h"
#include "engine/device/Log.h"
#include "fight/core/Frames.h"
#include "fight/input/GameInput.h"
#include "simulation/fight/commands/DebugCommands.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/session/Runners.h"
#include "simulation/variables/VariablesService.h"

namespace devtools {

using namespace simulation;

namespace {

// Team ids count from 1, whereas player indices count from 0, hence the `team - 1` further down.
constexpr std::pair<int, const char*> Teams[] = {{1, "Left"}, {2, "Right"}};

/// Returns the running fight, or null.
Session* Fight() {
    // A session that hasn't started counts as none, so callers need only a null check.
    Session* const fight = fight::LattixUtils::GetLattixGame();
    return fight && fight->IsStarted() ? fight : nullptr;
}

void ToggleTeamAI(int team) {
    Session* const fight = Fight();
    if (!fight) return;
    const auto command = std::make_shared<CommandDebugToggleAI>();
    // The command carries the team's entity rather than its id.
    command->Team = TeamUtils::GetTeamByID(*fight->VerifiedFrame(), team);
    fight->SendCommand(command);
}

void SetTouchControls(bool isOn) {
    if (auto* const input = fight::GameInput::Instance()) input->TouchControlsEnabled = isOn;
}

void DesyncGame() {
    Session* const fight = Fight();
    if (!fight) return;
    engine::Log::Warning("[Debug] Forcing desync via DesyncTestVar");
    // Sets the value on the session directly, unlike the AI toggle, which sends a command.
    fight->SetDesyncTestVar(FP::FromRaw(2147483647));
}

class ControlsPanel final : public DebugLayerPanel {
public:
    // Fills at once, so that the controls exist before a fight starts.
    ControlsPanel() : DebugLayerPanel("Controls", Heading::Foldout) { Fill(); }

    void OnAttach() override {
        // Reset the controls for each fight, since their settings don't carry over.
        Subs.Add(Runners::Instance().GameStarted().Subscribe([this](const Session* game) {
            // Sessions with another id leave the panel as it is.
            if (game->Id() == FIGHT_RUNNER) Fill();
        }));
    }

private:
    // Clearing first keeps a refill from doubling the rows. Without debug options the script
    // buttons are left out, and the other controls still appear.
    void Fill() {
        Container().Clear();
        if (const auto* const options = GameplayDebugOptions::Instance()) AddScripts(*options);
        for (const auto& [team, side] : Teams) {
            const auto row = std::make_shared<toolkit::Element>();
            row->AddClass("controls__row");
            row->Add(std::make_shared<toolkit::Label>(side));
            // Captures the row by reference, which holds because `add` is used only within this
            // pass of the loop. The actions are kept by their buttons, so they copy what they
            // need.
            const auto add = [&](const std::string& text, std::function<void()> act) {
                row->Add(AddButton(text, std::move(act)).shared_from_this());
            };
            add("AI", [team = team] { ToggleTeamAI(team); });
            for (int special = 0; special < 3; ++special) {
                // The label counts from 1 and the index from 0, so "S1" triggers special 0.
                add("S" + std::to_string(special + 1),
                    [=, team = team] { DebugSpecialButtonPressed(team, special); });
            }
            Container().Add(row);
        }
        AddToggle("Touch Controls", true, &SetTouchControls);
        AddButton("Desync", &DesyncGame);
    }

    void AddScripts(const GameplayDebugOptions& options) {
        for (const DebugTrovScriptEntry& script : options.DebugTrovScripts) {
            // The handler copies the entry, so it doesn't depend on the options object. The entry
            // names no target of its own and is therefore wrapped with `All`.
            AddButton(script.DebugName, [script] {
                DebugScriptUtils::RunTrainingScript({script, TrainingModeScriptTarget::All});
            });
        }
        for (const TrainingModeScriptEntry& script : options.TrainingMode.RegularScripts) {
            AddButton(script.DebugName, [script] { DebugScriptUtils::RunTrainingScript(script); });
        }
        for (const TrainingModeAIScriptEntry& script : options.TrainingMode.AIScripts) {
            // `None` comes first, as the choice that stops the AI scripts without starting one.
            std::vector<std::string> names = {base::TextOf(IntentType::None)};
            for (const IntentType option : script.Options) names.push_back(base::TextOf(option));
            AddDropDown(script.DebugName, names, [script](const std::string& name) {
                // The list reports only text, so the intent is found again by comparing names.
                // Text that matches no option becomes `None`.
                const auto chosen = std::ranges::find(
                    script.Options, name, [](IntentType option) { return base::TextOf(option); });
                DebugScriptUtils::RunAIScript(
                    script, chosen == script.Options.end() ? IntentType::None : *chosen);
            });
        }
    }
};

}  // namespace

void AddControlsPanel(DebugLayer& layer) {
    layer.AddFightPanel(std::make_shared<ControlsPanel>(), {0.011f, 0.74f});
}

void DebugSpecialButtonPressed(int team, int index) {
    Session* const fight = Fight();
    // Team 1 is player 0. A team whose player isn't local is left alone, because the special
    // command is sent for that player.
    if (!fight || !fight->IsLocalPlayer(team - 1)) return;
    Frame& f = fight::ForQuery(*fight->VerifiedFrame());
    const EntityRef entity = TeamUtils::GetTeamByID(f, team);
    const EntityRef fighter = TeamUtils::GetMainFighter(f, entity);
    if (!FightingUtils::HasSpecial(f, fighter, index)) return;
    const FP needed = FightingUtils::GetEnergyRequiredForSpecial(f, fighter, index);
    // The energy belongs to the team's entity, the cost to its main fighter. With 150 energy and a
    // cost of 200, this call sets the energy to 200 and returns. Once the verified frame has that
    // value, 200 < 200 is false and the next call triggers the move.
    if (Variables(f).GetFloat(f, entity, VariableConstants::energy) < needed) {
        const auto command = std::make_shared<CommandDebugSetEnergy>();
        command->Team = entity;
        command->Energy = needed;
        return fight->SendCommand(command);
    }
    // The cost picks the sound: 199 gives 1, 200 gives 2, 299 still gives 2, and 300 gives 3.
    const int sound = needed < 200 ? 1 : needed < 300 ? 2 : 3;
    engine::AudioEngine::PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_Special_" +
                                        std::to_string(sound) + "_Toggle");
    const auto command = std::make_shared<CommandSpecial>();
    command->SpecialIndex = index;
    fight->SendCommand(team - 1, command);
}

}  // namespace devtools
