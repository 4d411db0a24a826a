/*
 * Lists the events of the current fight, with a toggle for each event type and a pause of the game
 * clock. LateUpdate switches to the log of a new fight and, while the panel is shown, appends the
 * events recorded since the last update. Element i of `_entries` always stands for record i of
 * `_log`; filtering and appending rely on this, so Follow replaces the log and empties the list
 * together.
 */
#include "devtools/combatlog/CombatLogPanel.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "devtools/panels/LayerNode.h"
#include "engine/core/World.h"
#include "engine/device/PrefStoreValue.h"
#include "fight/core/Frames.h"
#include "simulation/session/Session.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

using game::CombatLog, toolkit::Foldout, toolkit::Toggle;

namespace {

engine::Ref<CombatLogPanel> instance;

engine::BoolPref IsShown(simulation::CombatLogEventType type) {
    return {"CombatLog", base::TextOf(type), true};
}

/// A foldout for one event. Its content is created when it is opened, since a fight has hundreds of
/// events and few are ever opened.
class Entry final : public Foldout {
public:
    Entry(std::shared_ptr<const CombatLog> log, size_t index)
        : _log(std::move(log)), _index(index) {
        const CombatLog::Record& record = _log->Records()[_index];
        SetText(base::CompositeFormat("[Tick {0}]: {1}", record.Tick, SummaryOf(record)));
        SetValueWithoutNotify(false);
    }

    void SetValueWithoutNotify(const bool& open) override {
        Foldout::SetValueWithoutNotify(open);
        // The content is built on the first opening and kept, so closing and reopening doesn't add
        // the labels twice.
        if (!open || ChildCount() > 0) return;
        const CombatLog::Record& record = _log->Records()[_index];
        for (const auto& [key, text] : record.Args) {
            Add(std::make_shared<toolkit::Label>(base::TextOf(key) + ": " + text));
        }
        if (!record.HasTags) return;
        const std::string tags =
            record.Tags.empty() ? "None" : "\n    " + base::Join(record.Tags, ",\n    ");
        Add(std::make_shared<toolkit::Label>("Tags: " + tags));
    }

private:
    // Shares ownership, so the entry can still read its record after the panel has turned to
    // another fight's log.
    const std::shared_ptr<const CombatLog> _log;
    const size_t _index;
};

}  // namespace

CombatLogPanel* CombatLogPanel::Instance() { return instance.Get(); }

CombatLogPanel& CombatLogPanel::Create() { return CreateLayer<CombatLogPanel>("CombatLog", 960); }

void CombatLogPanel::OnEnable() {
    instance = this;
    toolkit::Element& document = *SceneNode().GetComponent<ui::UIDocument>()->Root();
    _root = &ui::MustQ(document, "combat-log");
    _events = &ui::MustQ<toolkit::ScrollView>(document, "events");
    _pause = &ui::MustQ<Toggle>(document, "pause");
    Subs.Add(_pause->On<toolkit::ChangeEvent<bool>>(
        [this](const auto& change) { SetPaused(change.New); }));
    AddTypes(ui::MustQ(document, "types"));
    Subs.Add(ui::MustQ<toolkit::Button>(document, "close").OnClicked([this] { SetShow(false); }));
    // The null log differs from that of any fight, so the next SetShow or LateUpdate during a
    // fight calls Follow and starts a fresh list.
    _isShown = false;
    _log = nullptr;
}

void CombatLogPanel::AddTypes(toolkit::Element& types) {
    for (const auto& [name, value] : EnumNamesOf(Type())) {
        const auto type = static_cast<Type>(value);
        // None gets no toggle, so records must have another type: UpdateDisplay looks up each one
        // with `_types.at`, which throws for a missing key.
        if (type == Type::None) continue;
        const auto toggle = std::make_shared<Toggle>();
        toggle->SetLabel(std::string(name));
        toggle->SetValueWithoutNotify(IsShown(type));
        Subs.Add(toggle->On<toolkit::ChangeEvent<bool>>([this, type](const auto& change) {
            IsShown(type).SetValue(change.New);
            engine::Preferences::Save();
            // Updates the entries that exist already; later ones read the toggle in UpdateDisplay.
            // The loop is bounded by the entries, not the records, because the log runs ahead of
            // the list while the panel is hidden.
            for (size_t i = 0; i < _entries.size(); ++i) {
                if (_log->Records()[i].Type == type) ui::SetVisible(_entries[i], change.New);
            }
        }));
        _types[type] = toggle.get();
        types.Add(toggle);
    }
}

void CombatLogPanel::SetShow(bool show) {
    if (std::exchange(_isShown, show) == show) return;
    // Must precede the change of the pause toggle, because Follow forgets the saved time scale and
    // would undo a pause made just before.
    if (_log != CombatLog::OfFight()) Follow(CombatLog::OfFight());
    _root->EnableClass("hidden", !show);
    // Uses SetValue rather than SetValueWithoutNotify so that the change event reaches SetPaused:
    // opening the panel pauses a local fight, and closing it resumes the fight.
    _pause->SetValue(show);
}

void CombatLogPanel::SetPaused(bool isPaused) {
    float& timeScale = engine::World::Current().Clock.timeScale;
    const simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
    const bool isAlone = fight && fight->Mode() == simulation::SessionMode::Local;
    // `_timeScale` has a value only while this panel holds a pause. Without that check, a second
    // pause would save 0 as the scale to return to. Sessions of other modes keep running.
    if (isPaused && isAlone && !_timeScale) {
        _timeScale = std::exchange(timeScale, 0);
    } else if (!isPaused && _timeScale) {
        const float before = *std::exchange(_timeScale, {});
        const auto* const screens = ui::ScreenManager::Instance();
        // If the fight was paused by a menu in the meantime, that menu resumes it.
        const bool isPausedElsewhere = screens && screens->TopOfOverlayStack();
        // Restores the scale only if the clock still stands still. After pausing at scale 2,
        // resuming sets 2 again, but if other code has set 1 in the meantime, 1 stays.
        if (timeScale == 0 && !isPausedElsewhere) timeScale = before;
    }
    _pause->SetValueWithoutNotify(_timeScale.has_value());  // off if the fight isn't paused
}

void CombatLogPanel::LateUpdate() {
    _shield.Hold(*_root);
    if (_log != CombatLog::OfFight()) Follow(CombatLog::OfFight());
    // A hidden panel creates no entries and catches up in one go once it is shown.
    if (_isShown && _entries.size() < _log->Records().size()) UpdateDisplay();
}

// Leaves the list empty for UpdateDisplay to fill from record 0. The saved time scale is dropped,
// not written back to the clock.
void CombatLogPanel::Follow(std::shared_ptr<const CombatLog> log) {
    _log = std::move(log);
    _events->Clear();
    _entries.clear();
    // A new fight starts unpaused.
    _timeScale.reset();
    _pause->SetValueWithoutNotify(false);
}

void CombatLogPanel::UpdateDisplay() {
    // Scroll to the new entries only if the end is visible, so as not to disturb reading further
    // up.
    const float end = _events->VerticalScroller().High();
    // Measured before anything is added. With an end of 1000, offsets above 890 count as the end.
    // With an end of 0 the limit is -10, so a list too short to scroll counts as well.
    const bool isAtEnd = _events->ScrollOffset().y > 0.9f * end - 10;
    while (_entries.size() < _log->Records().size()) {
        const auto entry = std::make_shared<Entry>(_log, _entries.size());
        ui::SetVisible(entry.get(), _types.at(_log->Records()[_entries.size()].Type)->Value());
        _entries.push_back(entry.get());
        _events->Add(entry);
    }
    if (!isAtEnd) return;
    // Scheduled rather than done at once, and the end is read again then, because the value
    // measured above doesn't include the new entries.
    _events->Schedule([events = _events](auto) {
        events->SetScrollOffset({0, events->VerticalScroller().High()});
    });
}

}  // namespace devtools
