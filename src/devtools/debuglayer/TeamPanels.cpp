/*
 * Shows the simulation's state as text, with a panel for each of the two teams and one for the
 * memory of the fight's frame. The team panels share the global `mode`, which selects the view,
 * and read the predicted frame at each refresh. The memory panel reads the verified frame at most
 * twice a second. Parts of the text whose component is missing are left out. `ToggleDebugMode`
 * advances the shared mode, and `ToggleDebugTimeScale` changes the world's clock.
 */
#include "devtools/debuglayer/TeamPanels.h"

#include <algorithm>
#include <array>

#include "base/CompositeFormat.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/session/FightingViewUpdater.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/session/Session.h"
#include "simulation/variables/VariablesService.h"
#include "toolkit/controls/Label.h"

namespace devtools {

namespace {

using namespace simulation;
using base::CompositeFormat;

// The views, in the order in which they are cycled. A new one must also be added to `ENUM_NAMES`,
// which provides the texts, and be counted in `DebugModes`, where the cycle wraps around.
enum class DebugMode { Main, Effects, Variables, EntityManager, TimelineController };
ENUM_NAMES(DebugMode, Main, Effects, Variables, EntityManager, TimelineController)
constexpr int DebugModes = 5;

// Shared by both team panels, so that they show the same view.
DebugMode mode = DebugMode::Main;

// Empty if the entity has no `FighterComponent`, so a team without a bench fighter just gets a
// shorter text.
std::string FighterText(const Frame& f, EntityRef fighter) {
    return f.Has<FighterComponent>(fighter) ? FightingUtils::GetDebugString(f, fighter) : "";
}

std::string AnimText(const Frame& f, EntityRef fighter) {
    const auto* const anim = f.TryGet<AnimComponent>(fighter);
    return anim ? Anim::GetDebugString(f, *anim) : "";
}

std::string EffectsText(const Frame& f, EntityRef fighter) {
    const auto* const effects = f.TryGet<EffectComponent>(fighter);
    return effects ? f.Service<EffectsService>().GetDebugString(f, *effects) : "";
}

// Describes the main fighter with its animation, AI and input, and then the bench fighter with
// just its state and animation. The AI belongs to the fighter, but the input buffer belongs to the
// team.
std::string MainText(const Frame& f, EntityRef team, EntityRef main, EntityRef bench) {
    std::string text = AnimText(f, main);
    if (const auto* const ai = f.TryGet<AIComponent>(main)) {
        text += CompositeFormat("AI State: {0}\nAI Difficulty: {1}\n", base::TextOf(ai->State),
                                ai->Difficulty.ToString());
    }
    text += CompositeFormat("Can Attack: {0}\n",
                            base::TextOf(FightingUtils::CanAttack(fight::ForQuery(f), main)));
    if (const auto* const buffer = f.TryGet<InputBuffer>(team)) {
        // The number after the intent is its age in frames: an intent that was buffered in frame
        // 100 shows 5 in frame 105.
        text += CompositeFormat("Input: {0} {1}\n", base::TextOf(buffer->BufferedIntent),
                                f.Number() - buffer->Frame);
    }
    return text + "\n" + FighterText(f, bench) + AnimText(f, bench);
}

// Lists the fighter's variables, one on each line and sorted by name. Entries without a definition
// or a value are skipped.
std::string VariablesText(const Frame& f, EntityRef fighter) {
    const auto* const registry = f.TryGet<VariableRegistryComponent>(fighter);
    if (!registry) return "";
    std::vector<std::string> lines;
    for (const auto& entry : f.Resolve(registry->Variables)) {
        const AssetRef<VariableDef> variable = entry.Key;
        const VariableDef* const definition = f.FindAsset(variable);
        const auto value = Variables(f).TryGetVariable(f, fighter, variable);
        if (!definition || !value) continue;
        const std::string& path = definition->Path;
        // Only the last part of the path is shown, so "Fighters/Common/Rage" becomes "Rage".
        // Without a slash `rfind` returns `npos`, adding 1 wraps around to 0, and the whole path
        // is kept.
        lines.push_back(path.substr(path.rfind('/') + 1) + ": " + ToString(*value) + " \n");
    }
    std::ranges::sort(lines);
    return base::Join(lines, "");
}

// Puts the simulation's animation state next to the state of the team's visuals, so that the two
// can be compared. The count of controllers covers the whole world and not just this team. If the
// team has no visuals, the text ends after the simulation's part.
std::string TimelinesText(const Frame& f, EntityRef team, EntityRef main) {
    const auto controllers = engine::World::Current().FindAll<fight::TimelineController>().size();
    std::string text = CompositeFormat("CONTROLLER COUNT: {0}\n", controllers) + AnimText(f, main);
    const fight::VisualTeam* const shown = fight::GameBehaviour::GetTeam(team);
    if (!shown) return text;
    for (const fight::VisualEntityBase* const entity : shown->Entities()) {
        const auto* const fighter = dynamic_cast<const fight::VisualFighter*>(entity);
        if (!fighter) continue;
        text +=
            CompositeFormat("\n{0} {1}\n{2}: {3}\n", base::TextOf(fighter->CurrentSimFSMState()),
                            fighter->CurrentAnimStateName(), base::TextOf(fighter->EntityRef()),
                            fighter->EntityName());
        // A fighter can be without a controller. If there is one, it is given `text` itself to
        // write to, so nothing is returned here.
        if (fighter->TimelineController()) fighter->TimelineController()->GetDebugString(text);
    }
    return text;
}

// The name identifies a panel in the layer. The panels are created with it and `ToggleDebugMode`
// looks them up by it, so both have to use this function.
std::string NameOf(int team) { return "TeamDebugPanel" + std::to_string(team); }

class TeamPanel final : public DebugLayerPanel {
public:
    explicit TeamPanel(int team) : DebugLayerPanel(NameOf(team), Heading::Foldout), _team(team) {}

private:
    // Each step falls back to an empty value if there is no session, frame or team, so the text is
    // cleared outside of fights.
    void Refresh() override {
        const Session* const game = fight::LattixUtils::GetLattixGame();
        const Frame* const f = game ? game->PredictedFrame() : nullptr;
        const EntityRef team = f ? TeamUtils::GetTeamByID(*f, _team) : EntityRef();
        _text.SetText(team ? TextOf(*f, team) : "");
    }

    // The heading and the main fighter's state come first in each view, and the current mode
    // decides what follows them.
    static std::string TextOf(const Frame& f, EntityRef team) {
        const EntityRef main = TeamUtils::GetMainFighter(f, team);
        const EntityRef bench = TeamUtils::GetBenchFighter(f, team);
        const std::string text =
            CompositeFormat("-- {0} (press '-' to cycle) --\n", base::TextOf(mode)) +
            FighterText(f, main);
        switch (mode) {
            case DebugMode::Main:
                return text + MainText(f, team, main, bench);
            case DebugMode::Effects:
                return text + EffectsText(f, main) + "\n" + EffectsText(f, bench);
            case DebugMode::Variables:
                return text + VariablesText(f, main);
            case DebugMode::EntityManager: {
                const auto* const views =
                    engine::World::Current().Find<fight::FightingViewUpdater>();
                return text + (views ? views->GetDebugString() : "");
            }
            // Only `TimelineController` gets here, since the other modes have a case above. As the
            // default, it also makes sure that the function returns a value on each path.
            default:
                return text + TimelinesText(f, team, main);
        }
    }

    const int _team;
    toolkit::Label& _text = AddText({}, "team-panel__text");
};

/// Shows how many components and entities the fight's frame contains, and their size.
class MemoryPanel final : public DebugLayerPanel {
public:
    // The name follows the pattern of the team panels, but `ToggleDebugMode` looks up only teams 1
    // and 2, so it doesn't open this panel.
    MemoryPanel() : DebugLayerPanel(NameOf(255), Heading::Foldout) {}

private:
    // Collects the numbers for one component type. `Size` is known from the start, while `Count`
    // grows as the entities are scanned.
    struct Type {
        std::string Name;
        int Size = 0, Count = 0;
        int Total() const { return Size * Count; }
    };

    // Counting tests each entity for each component type, so the text is rebuilt only every half
    // second. The unscaled time keeps that pace when the fight is slowed down.
    void Refresh() override {
        constexpr double Interval = 0.5;  // seconds
        const double now = engine::Time().unscaledTime;
        if (now < _next) return;
        _next = now + Interval;
        const Frame* const f = fight::LattixUtils::GetVerifiedFrame();
        _text.SetText(f ? TextOf(*f) : "");
    }

    // Counts the components of each type, and then lists the types with more than `kPageSize` of
    // them, starting with the largest total size. `types` is indexed by component type until
    // entries are erased and sorted, so the counting has to come first.
    static std::string TextOf(const Frame& f) {
        const ComponentTable& components = f.Context().Components;
        std::vector<Type> types;
        for (int i = 0; i < components.Count(); ++i) {
            types.push_back({components[i].Type ? std::string(components[i].Type->Name) : "unknown",
                             static_cast<int>(components[i].Size)});
        }
        int last = -1;  // highest entity index in use
        for (const auto& [entity] : f.Filter<>()) {
            // The index visited last is taken as the highest, so this relies on the filter
            // returning the entities in ascending order.
            last = entity.Index;
            // Index 0 is skipped, so its count stays 0 and the entry is erased below. The number
            // of component types in the text is one less than `Count()` for the same reason.
            for (int i = 1; i < components.Count(); ++i) {
                types[i].Count += f.FindComponent(static_cast<uint16_t>(i), 0, entity) != nullptr;
            }
        }
        const int used = f.EntityCount(), capacity = kMaxChunks * kChunkSize;
        // "Capacity Actual" covers the chunks up to the highest index. If a chunk held 16
        // entities, a highest index of 20 would give (20 / 16 + 1) * 16 = 32.
        std::string text = CompositeFormat(
            "Entity Count: {0}\nEntity Total Memory: {1}\nCapacity: {2}\nCapacity Actual: {3}\n"
            "Used: {0}\nFree: {4}\n\nNUM COMPONENT TYPES {5}\n",
            used, f.Bytes().size(), capacity, (last / kChunkSize + 1) * kChunkSize, capacity - used,
            components.Count() - 1);
        // What remains are the types over the limit, which the last line of the text counts. A
        // type with exactly `kPageSize` components is dropped.
        std::erase_if(types, [](const Type& type) { return type.Count <= kPageSize; });
        std::ranges::sort(types, std::ranges::greater(), &Type::Total);
        for (const Type& type : types) {
            text += CompositeFormat("Type: {0}, size = {3}, count = {1} > {2}, totalSize = {4}\n",
                                    type.Name, type.Count, kPageSize, type.Size, type.Total());
        }
        return text + CompositeFormat("OVER CAPACITY COUNT: {0}", types.size());
    }

    double _next = 0;
    toolkit::Label& _text = AddText({}, "team-panel__text");
};

}  // namespace

void AddTeamPanels(DebugLayer& layer) {
    layer.AddFightPanel(std::make_shared<TeamPanel>(1), {0.21f, 0.47f});
    layer.AddFightPanel(std::make_shared<TeamPanel>(2), {0.69f, 0.47f});
    layer.AddFightPanel(std::make_shared<MemoryPanel>(), {0.884f, 0.854f});
}

// If the visible panels are all closed, a call only opens them and keeps the view. If at least one
// was open, the other is opened as well and both move on to the next view.
void ToggleDebugMode() {
    bool wasOpen = false;
    for (const int team : {1, 2}) {
        const auto* const layer = DebugLayer::Instance();
        // Don't react to the key while the panels are hidden; it may be typed into a text field.
        if (!layer || !layer->IsShowing(NameOf(team))) continue;
        DebugLayerPanel& panel = *layer->GetPanelIfExist(NameOf(team));
        // This has to be read before `Open`, or else each panel would count as open already and
        // the first call would skip a view.
        wasOpen |= panel.IsOpen();
        panel.Open();
    }
    if (!wasOpen) return;
    // Wraps from the last view to the first: (4 + 1) % 5 = 0.
    mode = static_cast<DebugMode>((static_cast<int>(mode) + 1) % DebugModes);
    engine::Log::Information("DebugMode: " + base::TextOf(mode));
}

// Does nothing without a session or in multiplayer, where the other player's game wouldn't slow
// down with this clock. A scale of 0 is also left alone, so that the key doesn't set a stopped
// clock going.
void ToggleDebugTimeScale() {
    constexpr std::array Scales = {1.f, 0.5f, 0.2f};
    const Session* const game = fight::LattixUtils::GetLattixGame();
    float& timeScale = engine::World::Current().Clock.timeScale;
    if (!game || game->Mode() == SessionMode::Multiplayer || timeScale == 0) return;
    // From 0.2, at index 2, the next index is (2 + 1) % 3 = 0, which is normal speed. For a scale
    // that isn't in the list `find` gives 3, and (3 + 1) % 3 = 1 selects 0.5. The exact comparison
    // works because the scales set here come from the same array.
    const auto now = std::ranges::find(Scales, timeScale) - Scales.begin();
    timeScale = Scales[(now + 1) % Scales.size()];
    engine::Log::Information(CompositeFormat("Timescale: {0}", timeScale));
}

}  // namespace devtools
