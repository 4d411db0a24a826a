/*
 * Builds the debug layer's panels about frame times, network, memory, screens and timelines, and
 * one with controls for testing. The panels create their elements once, in member initializers or
 * the constructor, and those with changing text rewrite it in `Refresh` from the program's global
 * instances. The screens and timelines panels also hide themselves while they have nothing to
 * list. `AddStatusPanels` is the entry point and hands the panels to the layer, each with a
 * position.
 */
#include "devtools/debuglayer/StatusPanels.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/memory/MemoryLeakScreens.h"
#include "engine/device/Log.h"
#include "engine/device/Memory.h"
#include "fight/core/Frames.h"
#include "fight/timelines/TimelineController.h"
#include "render/metrics/MxMetrics.h"
#include "simulation/session/Session.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

namespace {

using base::CompositeFormat;
using toolkit::Label;

/// Shows the frame rate and frame times, and in fights also the synchronization with the other
/// player.
class FPSPanel final : public DebugLayerPanel {
public:
    // The label for the frame times is already in place here, because its member initializer runs
    // before this body. The elements about the fight therefore come below it.
    FPSPanel() : DebugLayerPanel("FPS") {
        Container().Add(_fight);
        const auto stalling = std::make_shared<Element>();
        stalling->AddClass("fps__stalling");
        stalling->Add(std::make_shared<Label>("Stalling?"));
        stalling->Add(_light);
        _light->AddClass("fps__light");
        _fight->Add(_ping);
        _fight->Add(_repeated);
        _fight->Add(stalling);
    }

private:
    struct Stat {
        const char* Title;
        render::MxExpSmoothedStat Value;
    };

    void Refresh() override {
        ShowFrames();
        const simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
        // Without a session the whole group is hidden, so its labels can keep the texts of an
        // earlier fight until the next one refreshes them.
        ui::SetVisible(_fight.get(), fight);
        if (!fight) return;
        const simulation::SessionStatistics network = fight->Statistics();
        _ping->SetText(CompositeFormat("Ping: {0}", network.Ping));
        _repeated->SetText(CompositeFormat("Resim: {0}", network.Repeated));
        _light->EnableClass("fps__light--stalling", network.IsStalling);
    }

    // Feeds the latest values into the four smoothed statistics and writes one line for each.
    // `now` must list its values in the order of `_stats`, since the loop pairs them by index. The
    // frame rate is derived from the CPU's frame time: 20 ms give 1000 / 20 = 50 FPS.
    void ShowFrames() {
        using render::MxTimeMetric;
        const auto milliseconds = [](MxTimeMetric metric) {
            return static_cast<double>(render::MxMetrics::Instance().GetNanoseconds(metric)) / 1e6;
        };
        const double frame = milliseconds(MxTimeMetric::CpuFrameTime);
        // Returning before `_isFirst` is cleared keeps a zero from becoming the first sample, and
        // the division below needs a value above zero.
        if (frame <= 0) return;  // no frame has been completed yet
        const double now[] = {1000 / frame, frame,
                              milliseconds(MxTimeMetric::CpuRenderThreadFrameTime),
                              milliseconds(MxTimeMetric::GpuFrameTime)};
        std::string text;
        for (size_t i = 0; i < std::size(_stats); ++i) {
            auto& [title, stat] = _stats[i];
            // The first sample resets the statistic, so that its minimum, maximum and average
            // start from a measured value and not from the state it was created with.
            _isFirst ? stat.Reset(now[i]) : stat.Update(now[i], 1.0 / 256);
            text += CompositeFormat("{0}{1} Min:{2:F1} Max:{3:F1} Avg:{4:F1}", i ? "\n" : "", title,
                                    stat.minimum, stat.maximum, stat.smoothedCurrent);
        }
        _isFirst = false;
        _frames.SetText(text);
    }

    Stat _stats[4] = {
        {"FPS", {}}, {"Cpu Time Ms", {}}, {"Render Time Ms", {}}, {"Gpu Time Ms", {}}};
    bool _isFirst = true;
    Label& _frames = AddText("FPS: ");
    const toolkit::ElementPtr _fight = std::make_shared<Element>(),
                              _light = std::make_shared<Element>();
    const std::shared_ptr<Label> _ping = std::make_shared<Label>(),
                                 _repeated = std::make_shared<Label>();
};

// Shows the memory in use as a single line, or "N/A" if there is no reading.
class MemoryStatsPanel final : public DebugLayerPanel {
public:
    MemoryStatsPanel() : DebugLayerPanel("Memory") {}

private:
    void Refresh() override {
        const auto use = engine::MemoryUse::Read();
        // Shifting by 20 bits divides by 1,048,576 and drops the remainder, so 157,286,400 bytes
        // are shown as 150 MB.
        _footprint.SetText("Memory Usage : " +
                           (use ? std::to_string(use->System >> 20) + " MB" : "N/A"));
    }

    Label& _footprint = AddText();
};

/// Shows the current screen and the overlays.
class ScreenManagerDebugPanel final : public DebugLayerPanel {
public:
    ScreenManagerDebugPanel() : DebugLayerPanel("Screens") {}

private:
    void Refresh() override {
        const auto* const screens = ui::ScreenManager::Instance();
        // A missing manager counts as empty. It is checked first, because the rest of the
        // condition dereferences it.
        const bool isEmpty =
            !screens || (!screens->CurrentScreen() && screens->OverlayScreens().empty());
        // The visibility is decided anew at each refresh, so the panel comes back by itself once a
        // screen or an overlay is shown.
        ui::SetVisible(this, !isEmpty);
        if (isEmpty) return;
        std::string text = "Current Screen: " + screens->ActiveScreen() +
                           "\nCurrent State: " + base::TextOf(screens->CurrentState()) +
                           "\nOverlays:";
        for (const auto& overlay : screens->OverlayScreens()) text += "\n    " + overlay->Id();
        _screens.SetText(text);
    }

    Label& _screens = AddText();
};

/// Lists the playing timelines by owner, and has a switch for all of their effects.
class TimelinesPanel final : public DebugLayerPanel {
public:
    TimelinesPanel() : DebugLayerPanel("Timelines", Heading::Foldout) {
        using fight::TimelineController;
        // The toggle starts with the controller's current value, so that it agrees with a setting
        // that was changed before the panel was created. The setting is static and not tied to one
        // timeline.
        AddToggle("Show Effects",
                  TimelineController::GetGlobalDiagnosticParticleSystemRenderersEnabled(),
                  &TimelineController::SetGlobalDiagnosticParticleSystemRenderersEnabled);
        // The text is added here and not in a member initializer, which would run before this body
        // and put it above the toggle.
        _playing = &AddText();
    }

private:
    void Refresh() override {
        std::vector<std::pair<std::string, std::string>> playing;  // owner and name
        for (const fight::TimelinePlayer* const player : fight::TimelinePlayer::All()) {
            if (!player->IsPlaying()) continue;
            const engine::Node* const owner = player->Character();
            playing.emplace_back(owner ? NameOf(*owner) : "Unowned", NameOf(player->SceneNode()));
        }
        // Sorts by owner and then by timeline. This puts the timelines of one owner next to each
        // other, which the loop below needs to write each heading just once.
        std::ranges::sort(playing);
        std::string text, lastOwner;
        for (const auto& [owner, timeline] : playing) {
            // A heading is written only when the owner changes: the timelines "Hit" and "Run" of
            // an owner "Left" become a bold "Left" with both names indented below it.
            if (owner != lastOwner) text += (text.empty() ? "<b>" : "\n<b>") + owner + "</b>";
            text += "\n    " + timeline;
            lastOwner = owner;
        }
        _playing->SetText(text);
        // While nothing is playing the whole panel is hidden, including the toggle for the
        // effects.
        ui::SetVisible(this, !text.empty());
    }

    // Cuts the name at "(Clone)", so "Kick(Clone)" becomes "Kick". If the suffix is absent, `find`
    // returns `npos` and `substr` keeps the whole name.
    static std::string NameOf(const engine::Node& node) {
        return node.Name().substr(0, node.Name().find("(Clone)"));
    }

    Label* _playing;
};

/// Has one control of each kind, to test that they work in this layer.
class TestingPanel final : public DebugLayerPanel {
public:
    TestingPanel() : DebugLayerPanel("Testing", Heading::Foldout) {
        AddLabel("Some components to debug stuff...");
        AddButton("TestButton", [] { engine::Log::Information("TestBtnPressed"); });
        AddButton("Memory Leaks", &OpenMemoryLeakTest);
        AddDropDown("Choose:", {"A", "B", "C"}, [](const std::string& choice) {
            engine::Log::Information(choice + "selected");
        });
        // The text is fed by an interval of one second, so this line changes although the panel
        // doesn't override `Refresh`.
        AddLabelledValue("Timer: ",
                         base::Interval(std::chrono::seconds(1)).Select([](int64_t second) {
                             return std::to_string(second);
                         }));
    }
};

}  // namespace

// The positions keep clear of the middle of the lower edge, where screens have their main button.
void AddStatusPanels(DebugLayer& layer) {
    layer.AddPanel(std::make_shared<FPSPanel>(), {0.21f, 0.14f});
    layer.AddPanel(std::make_shared<MemoryStatsPanel>(), {0.69f, 0.8f});
    layer.AddPanel(std::make_shared<ScreenManagerDebugPanel>(), {0.21f, 0.55f});
    layer.AddPanel(std::make_shared<TimelinesPanel>(), {0.884f, 0.785f});
    layer.AddPanel(std::make_shared<TestingPanel>(), {0.213f, 0.97f});
}

}  // namespace devtools
