/*
 * Hosts debug panels in draggable frames and shows or hides them according to the preferences. A
 * switch in the filter panel only writes the preference named after its panel; `Update` reads it
 * in the next pass, so the filter needn't call the layer. `Host` and `RemovePanel` change the map
 * of panels and then redraw the filter to match. `OnCreate` has to run before either, since it
 * finds the content element and creates the filter.
 */
#include "devtools/debuglayer/DebugLayer.h"

#include "devtools/panels/DraggablePanel.h"
#include "devtools/panels/LayerNode.h"
#include "engine/device/PrefStoreValue.h"
#include "fight/core/Frames.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace devtools {

namespace {

engine::Ref<DebugLayer> instance;

const engine::BoolPref IsDebugLayerVisible("IsDebugLayerVisible", false);

/// Returns the preference that shows or hides the panel.
engine::BoolPref SwitchOf(const std::string& panelName) { return {panelName, true}; }

template <class T>
void Store(const engine::PrefStoreValue<T>& preference, const T& value) {
    // Saves with each change, so that the choice doesn't wait for a later save.
    preference.SetValue(value);
    engine::Preferences::Save();
}

}  // namespace

/// Lists the other panels, with a switch for each.
class FilterPanel final : public DebugLayerPanel {
public:
    FilterPanel() : DebugLayerPanel("Debug Filter", Heading::Foldout) {}

    void Redraw(const std::map<std::string, DebugLayer::Hosted>& panels) {
        Container().Clear();
        for (const auto& [name, hosted] : panels) {
            // The filter has no switch for itself, since hiding it would take away the means to
            // bring it back.
            if (hosted.Panel.get() == this) continue;
            // The handler copies the name, because it can be called after the map's entry is gone.
            AddToggle(name, SwitchOf(name), [name](bool isOn) { Store(SwitchOf(name), isOn); });
        }
        if (Container().ChildCount() == 0) {
            AddText("There are no other debug panels aside from this one.");
        }
    }
};

DebugLayer* DebugLayer::Instance() { return instance.Get(); }

DebugLayer& DebugLayer::Create() { return CreateLayer<DebugLayer>("DebugLayer", 950); }

void DebugLayer::OnCreate() {
    instance = this;
    _content = &ui::MustQ(*SceneNode().GetComponent<ui::UIDocument>()->Root(), "content");
    _filter = std::make_shared<FilterPanel>();
    // `_filter` must be set before this call, because `Host` ends by redrawing it.
    AddPanel(_filter, {0.011f, 0.59f});
    _isShown = IsDebugLayerVisible;
    ui::SetVisible(_content, _isShown);
}

void DebugLayer::Update() {
    // Comes before the early return, so that the shield also learns of a hidden layer.
    _shield.Hold(*_content);
    if (!_isShown) return;
    for (const auto& [name, hosted] : _panels) ui::SetVisible(hosted.Frame.get(), IsShowing(name));
}

void DebugLayer::SetShow(bool show) {
    _isShown = show;
    ui::SetVisible(_content, show);
    Store(IsDebugLayerVisible, show);
}

// The layer comes first: while it is hidden, no panel counts as showing, whatever its own switch
// says.
bool DebugLayer::IsShowing(const std::string& panelName) const {
    const auto found = _panels.find(panelName);
    if (!_isShown || found == _panels.end()) return false;
    const auto& [panel, frame, isForFights] = found->second;
    return panel == _filter ||
           (SwitchOf(panelName) && (!isForFights || fight::LattixUtils::GetLattixGame()));
}

void DebugLayer::Host(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place,
                      bool isForFights) {
    // Copied before `panel` is moved into the map.
    const std::string name = panel->Name();
    // Takes the older panel's frame off the screen too; overwriting the map's entry alone would
    // leave it there.
    RemovePanel(name);
    const auto frame = std::make_shared<DraggablePanel>(name, place);
    frame->Add(panel);
    _content->Add(frame);
    _panels[name] = {std::move(panel), frame, isForFights};
    // Needs the entry made above, since `IsShowing` returns false for an unknown name.
    ui::SetVisible(frame.get(), IsShowing(name));
    _filter->Redraw(_panels);
}

DebugLayerPanel* DebugLayer::GetPanelIfExist(const std::string& name) const {
    const auto found = _panels.find(name);
    return found == _panels.end() ? nullptr : found->second.Panel.get();
}

bool DebugLayer::RemovePanel(const std::string& name) {
    const auto found = _panels.find(name);
    if (found == _panels.end()) return false;
    found->second.Frame->RemoveFromHierarchy();
    _panels.erase(found);
    _filter->Redraw(_panels);
    return true;
}

void DebugLayer::AddToSection(const base::Observable<std::string>& text, DebugLayerSections section,
                              bool hasGround) {
    const auto label = std::make_shared<toolkit::Label>();
    label->AddClass("debug-layer-line");
    label->EnableClass("debug-layer-line--on-ground", hasGround);
    label->SetPicking(toolkit::Picking::Ignore);
    // The handler holds a bare pointer, so the label must stay in its section while the
    // subscription lasts.
    Subs.Add(
        text.Subscribe([shown = label.get()](const std::string& now) { shown->SetText(now); }));
    ui::MustQ(*_content, base::TextOf(section)).Add(label);
}

}  // namespace devtools
