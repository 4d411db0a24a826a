/*
 * Turns the state of the running fight into text for developers. The panels create their labels
 * once, while they are constructed, and `Refresh` then replaces the text with what it pulls from
 * the frame data tracker, the input trace, the game input, the camera or the session. When a
 * source is missing, a panel hides, shows a placeholder or keeps its last text, depending on the
 * panel. Apart from the camera switches, data flows only from the fight to the labels.
 */
#include "devtools/debuglayer/FightPanels.h"

#include <array>

#include "base/CompositeFormat.h"
#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/debuglayer/TrainingModeLayer.h"
#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/core/World.h"
#include "fight/camera/GameplayCameraExtension.h"
#include "fight/core/Frames.h"
#include "fight/input/GameInput.h"
#include "simulation/session/Relay.h"
#include "simulation/session/Session.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

namespace {

using base::CompositeFormat;
using simulation::InputButtons;
using toolkit::Label;

constexpr const char *Green = "#4DFF4D", *Grey = "#737373", *Red = "#FF6659";

std::string Coloured(const char* color, const std::string& text) {
    return CompositeFormat("<color={0}>{1}</color>", color, text);
}

// `to_string` already writes the minus sign, so only the plus is added: 3 gives "+3", -2 gives
// "-2" and 0 gives "+0".
std::string Signed(int value) { return (value < 0 ? "" : "+") + std::to_string(value); }

// The order here is the order in which both input panels print the buttons. A button without an
// entry appears in neither of them.
constexpr std::pair<InputButtons, const char*> ShortNames[] = {
    {InputButtons::LightAttack, "LA"},    {InputButtons::MediumAttack, "MA"},
    {InputButtons::ChargeUpAction, "CH"}, {InputButtons::Launcher, "LN"},
    {InputButtons::Dodge, "DG"},          {InputButtons::Block, "BL"},
    {InputButtons::Throw, "TH"}};

// Compares with the whole mask, so a button made of several bits counts as down only if all of
// them are set.
bool IsDown(InputButtons buttons, InputButtons button) { return (buttons & button) == button; }

/// Shows the frame data of moves during a training fight.
class FrameDataPanel final : public DebugLayerPanel {
public:
    FrameDataPanel() : DebugLayerPanel("Frame Data") {}

private:
    void Refresh() override {
        const auto* const layer = TrainingModeLayer::Instance();
        // Both the training layer and the setting must be on. Otherwise the panel hides and
        // returns before it touches the tracker.
        const bool isShown = layer && layer->IsVisible() && FrameDataDebugSettings::Panel;
        ui::SetVisible(this, isShown);
        if (!isShown) return;
        const FrameDataTracker& tracker = FrameDataTracker::Instance();
        _left.SetText(TextOf(tracker.Left()));
        _right.SetText(TextOf(tracker.Right()));
    }

    static std::string TextOf(const SideState& side) {
        // Indexed by the numeric value of the side's phase, so the names must stay in the order of
        // that enum and cover each of its values.
        constexpr const char* Phases[] = {"Neutral",  "Startup",  "Active",
                                          "Recovery", "Hit Stun", "Block Stun"};
        std::string text = CompositeFormat("<b>Team {0} — {1}</b>\n", side.TeamID,
                                           Phases[static_cast<int>(side.Phase)]);
        // `none` gives `move` something to refer to when the side has no timeline, so the code
        // below can read it without further null checks. The places that print a name or a total
        // still test `side.Timeline`.
        const MoveTimeline none, &move = side.Timeline ? *side.Timeline : none;
        text += "Move: " + (side.Timeline ? move.MoveName : "-") + "\n";
        if (move.HasHits()) {
            int active = 0;
            // Bands exclude their end, so the length is a plain difference. Bands from 5 to 8 and
            // from 12 to 14 give 3 + 2 = 5 active frames, shown as "A 5 (x2)"; the gap between
            // them isn't counted.
            for (const ActiveBand& band : move.Bands) active += band.EndExclusive - band.Start;
            text +=
                CompositeFormat("S {0} | A {1} (x{2}) | R {3} | T {4}\n", move.StartupFrames,
                                active, move.Bands.size(), move.RecoveryFrames, move.TotalFrames);
            text += "On Hit " + Signed(move.OnHit) + " | On Block " + Signed(move.OnBlock) +
                    (move.LastHitIsProjectile ? " (proj)" : "") + "\n";
        } else {
            // A move without hits has only a total to show. Without a timeline even that becomes a
            // dash.
            text += "S - | A - | R - | T " +
                    (side.Timeline ? std::to_string(move.TotalFrames) + " (no direct hits)" : "-") +
                    "\nOn Hit - | On Block -\n";
        }
        // This is the advantage last observed in the fight, unlike the On Hit and On Block values
        // of the move. It may be absent; zero counts as favourable and is green.
        const auto measured = side.LastMeasuredAdvantage;
        if (!measured) return text + "Measured: -";
        return text + Coloured(*measured < 0 ? Red : Green, "Measured: " + Signed(*measured));
    }

    // The initializers run in this order, which puts the left side's text before the right side's.
    Label &_left = AddText(), &_right = AddText({}, "frame-data__second");
};

/// Lists the player's latest actions, newest first.
class InputHistoryPanel final : public DebugLayerPanel {
public:
    InputHistoryPanel() : DebugLayerPanel("Input History") {}

private:
    void Refresh() override {
        using namespace fight;
        if (std::exchange(_version, InputDebugTrace::Version()) == _version) return;
        // Indexed by the event's kind, so a kind added to the enum needs a name at the same
        // position here.
        constexpr const char* Kinds[] = {
            "Swipe L", "Swipe R",       "Swipe U",     "Swipe D (TagIn)", "2xSwipe D (TagIn+)",
            "Tap",     "Hold (charge)", "Block start", "Block end",       "Cancel (UI)",
            "Keyboard"};
        std::string text;
        // `Get` counts back from the newest event, so index 0 becomes the top line.
        for (int i = 0; i < InputDebugTrace::Count(); ++i) {
            const InputDebugEvent& event = InputDebugTrace::Get(i);
            // The line break goes before each entry except the first. An empty history therefore
            // yields an empty text, which is what hides the panel below.
            text += CompositeFormat("{0}[{1:F2}] {2}", i ? "\n" : "", event.Time,
                                    Kinds[static_cast<int>(event.Kind)]);
            // Each name brings its own leading space, so this one sets the buttons off by two:
            // "Tap  LA BL".
            if (event.LattixBits != InputButtons::None) text += " ";
            for (const auto& [button, name] : ShortNames) {
                if (IsDown(event.LattixBits, button)) text += std::string(" ") + name;
            }
        }
        _events.SetText(text);
        ui::SetVisible(this, !text.empty());
    }

    int _version = -1;
    Label& _events = AddText();
};

/// Shows the player's current input and how the game interprets it.
class InputStatePanel final : public DebugLayerPanel {
public:
    InputStatePanel() : DebugLayerPanel("Input State") {}

private:
    void Refresh() override {
        const auto* const sampled = fight::GameInput::Instance();
        // Without game input the label keeps its last text, or the placeholder it was created
        // with.
        if (!sampled) return;
        const fight::InputDebugSnapshot& input = sampled->DebugSnapshot();
        std::string text = "Swipe: ";
        // A time of 0 means that there has been no swipe yet, in which case the stored direction
        // says nothing.
        text += input.LastSwipeTime > 0 ? base::TextOf(input.LastSwipe.Direction) : "-";
        if (input.LastSwipe.SwipeCount == 2) text += " x2";
        text += input.BlockOutput.Pressed ? "\nBlock: PRESSED" : "\nBlock: -";
        text += input.AttackOutput.LongPressed ? "\nAttack: LONG " : "\nAttack: ";
        if (input.AttackOutput.Pressed) {
            // Cuts to tenths instead of rounding: 1.27 seconds become 12 tenths and are shown as
            // 1.2.
            const int tenths = static_cast<int>(input.AttackOutput.PressedTime * 10);
            text += CompositeFormat("PRESSED {0}s", tenths / 10.);
        } else {
            text += "-";
        }
        text += "\n<b>";
        for (const auto& [button, name] : ShortNames) {
            text += Coloured(IsDown(input.LattixBits, button) ? Green : Grey, name) + " ";
        }
        text += "</b>";
        constexpr int StaleFrames = 5;
        // The snapshot stays as it was at the last poll, so its age tells whether input is still
        // being read. A gap of 5 frames is tolerated and 6 is reported. This check comes before
        // the pointer's, whose flag would be just as old.
        if (engine::Time().frame - input.PollFrame > StaleFrames) {
            text += "\n(inactive - no team /\ntouch controls off)";
        } else if (input.PointerOverUI) {
            text += "\n(pointer over UI)";
        }
        _state.SetText(text);
    }

    Label& _state = AddText("Swipe: -\nBlock: -\nAttack: -");
};

/// Lists the fingers on the screen as the fight sees them.
class InputPanel final : public DebugLayerPanel {
public:
    InputPanel() : DebugLayerPanel("Input", Heading::Foldout) {}

private:
    void Refresh() override {
        const auto* const input = fight::GameInput::Instance();
        if (!input) return;
        const fight::FightGestures& gestures = input->Gestures();
        _touches.SetText(gestures.Touches.GetDebugString() + "\n" +
                         gestures.AttackButton.GetDebugString());
    }

    Label& _touches = AddText();
};

/// Shows what affects the zoom and the damping of the fight camera. Each part has a switch.
class CameraPanel final : public DebugLayerPanel {
public:
    CameraPanel() : DebugLayerPanel("Camera", Heading::Foldout) {
        for (Part& part : _parts) {
            // The callback keeps a reference to an element of `_parts`, so the panel must stay at
            // its address for as long as the toggle exists. `AddFightPanels` creates it in place
            // with `make_shared`.
            AddToggle(part.Name, part.IsShown, [&part](bool isOn) { part.IsShown.SetValue(isOn); });
            part.Text = &AddText();
        }
    }

private:
    using Camera = fight::GameplayCameraExtension;
    // Pairs a switch with the camera method that describes the same part, so that one loop serves
    // them all. `Text` is null until the panel's constructor has added the label.
    struct Part {
        const char* Name;
        engine::BoolPref IsShown;
        std::string (Camera::*Tell)() const;
        Label* Text = nullptr;
    };

    void Refresh() override {
        // Looks for the camera only while the reference is empty, so a camera that appears later
        // is picked up by a later refresh.
        if (!_camera) _camera = engine::World::Current().Find<Camera>();
        for (const Part& part : _parts) {
            ui::SetVisible(part.Text, _camera && part.IsShown);
            // Asks the camera for its text only while the part is shown.
            if (_camera && part.IsShown) part.Text->SetText((_camera.Get()->*part.Tell)());
        }
    }

    engine::Ref<Camera> _camera;
    Part _parts[2] = {{"Push-in",
                       {"GameplayCameraComboPushInBehaviorSettings", "DrawDebugGui", false},
                       &Camera::GetPushInDebugString},
                      {"Damping",
                       {"GameplayCameraDampingModifierBehaviorSettings", "DrawDebugGui", false},
                       &Camera::GetDampingDebugString}};
};

/// Shows how well the fight is synchronized with the other player.
class NetcodePanel final : public DebugLayerPanel {
public:
    NetcodePanel() : DebugLayerPanel("Netcode") {}

private:
    void Refresh() override {
        constexpr double Interval = 0.25;  // seconds
        const double now = engine::Time().unscaledTime;
        // Refreshing four times a second keeps the numbers readable and gives the traffic rates a
        // span of at least 0.25 seconds to average over.
        if (now < _next) return;
        _next = now + Interval;
        const simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
        if (fight) {
            const simulation::SessionStatistics session = fight->Statistics();
            _session.SetText(CompositeFormat("Session: ping {0}ms offset {1} pred {2} resim {3}",
                                             session.Ping, session.Offset, session.Predicted,
                                             session.Repeated));
        }
        // A local fight has a session but no relay, so the two labels are filled independently.
        // Without a fight, the session label keeps its last text.
        const auto relay = fight ? fight->Arguments().Relay : nullptr;
        _relay.SetText(relay ? TextOf(*relay, now)
                             : "Conn: no network client (local game)\nRTT: -\nTraffic: -\nSim: -");
        // Forgets the last sample, so that the next connection doesn't compute a rate across the
        // time without one.
        if (!relay) _sampledAt = 0;
    }

    std::string TextOf(const simulation::RelayClient& relay, double now) {
        const simulation::RelayRoom* const room = relay.CurrentRoom();
        const simulation::RelayTraffic traffic = relay.Traffic();
        std::string text = CompositeFormat(
            "Conn: {0} {1} room {2} players {3}\nRTT: {4:F0}ms var {5:F0} resent {6}\n",
            relay.IsConnected() ? "Connected" : "Disconnected", relay.Region(),
            room ? room->Name : "-", room ? room->Players.size() : 0, traffic.RoundTripTime,
            traffic.RoundTripVariance, traffic.ReliableResent);
        // `_sampledAt` is 0 before the first sample, which makes `seconds` equal to `now`. The
        // test `seconds < now` below recognizes this and prints a dash, while the byte counts are
        // still stored as the baseline for the next refresh.
        const double seconds = now - std::exchange(_sampledAt, now);
        // Returns the bytes per second since the last sample and stores the new count. Going from
        // 1000 to 1500 bytes in 0.25 seconds gives 2000 B/s. Each call consumes the difference, so
        // call it once per counter and refresh.
        const auto rate = [&](int64_t bytes, int64_t& before) {
            return static_cast<double>(bytes - std::exchange(before, bytes)) / seconds;
        };
        const double in = rate(traffic.BytesIn, _bytesIn), out = rate(traffic.BytesOut, _bytesOut);
        text += seconds < now ? CompositeFormat("Traffic: in {0:F0} B/s out {1:F0} B/s", in, out)
                              : "Traffic: -";
        const simulation::SimulatedNetwork* const simulated = relay.Simulated();
        if (!simulated) return text + "\nSim: off";
        const auto milliseconds = [](base::Ticks time) {
            return std::chrono::duration_cast<std::chrono::milliseconds>(time).count();
        };
        // The simulated network has a single delay and a single loss, each printed twice. The loss
        // is a fraction, so 0.02 is shown as 2%.
        return text + CompositeFormat("\nSim: ON lag {0}/{0}ms jitter {1}ms loss {2}/{2}%",
                                      milliseconds(simulated->Delay),
                                      milliseconds(simulated->Jitter), simulated->Loss * 100);
    }

    double _next = 0;
    double _sampledAt = 0;
    int64_t _bytesIn = 0, _bytesOut = 0;
    // The relay's label is added first and so precedes the session's, although `Refresh` fills
    // them the other way round.
    Label &_relay = AddText(), &_session = AddText("Session: ");
};

}  // namespace

// The title that each panel passes to its base class is also the name by which `GetPanelIfExist`
// finds it, so renaming a panel affects its callers.
void AddFightPanels(DebugLayer& layer) {
    layer.AddFightPanel(std::make_shared<FrameDataPanel>(), {0.011f, 0.262f});
    layer.AddFightPanel(std::make_shared<InputHistoryPanel>(), {0.884f, 0.257f});
    layer.AddFightPanel(std::make_shared<InputStatePanel>(), {0.69f, 0.257f});
    layer.AddFightPanel(std::make_shared<NetcodePanel>(), {0.675f, 0.97f});
    layer.AddFightPanel(std::make_shared<InputPanel>(), {0.213f, 0.885f});
    layer.AddFightPanel(std::make_shared<CameraPanel>(), {0.213f, 0.8f});
}

}  // namespace devtools
