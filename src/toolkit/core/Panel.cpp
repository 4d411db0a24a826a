/*
 * Runs the frames of a tree of elements. Begin advances the time, passes queued input to the
 * pointers or the focused element and runs scheduled items. Finish then repeats bindings, styles
 * and layout until they settle, and updates the draw list, which Paint turns into pixels when
 * asked. Handlers may remove elements while they run, so the code that calls them holds shared
 * pointers, and removed entries of the tables become null at first instead of shifting the others.
 */
#include "toolkit/core/Panel.h"

#include <algorithm>
#include <cassert>

#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "toolkit/core/Cascade.h"
#include "toolkit/core/DefaultStyle.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/FlexLayout.h"
#include "toolkit/core/Pointers.h"
#include "toolkit/core/Renderer.h"

namespace toolkit {

Panel::Panel(Vector2 pixels, PanelSettings settings)
    : _settings(std::move(settings)),
      _pixels(pixels),
      _pointers(std::make_unique<Pointers>(*this)),
      _cascade(std::make_unique<Cascade>()),
      _renderer(std::make_unique<Renderer>()),
      _root(std::make_shared<Element>()) {
    _root->SetPicking(Picking::Ignore);
    _root->AddStyleSheet(DefaultStyle());
    std::vector<ElementPtr> attached;
    _root->Link(this, attached);
    _root->MarkStyle(Element::Subtree);
    Resize();
}

// The tree is emptied while the members still exist, because Leaving needs the pointers and the
// focus. The root is shared and may outlive the panel, so it is unlinked, too.
Panel::~Panel() {
    _root->Clear();
    _focused = nullptr;
    _root->Unlink();
}

void Panel::AddDocument(ElementPtr root, float sortOrder) {
    std::erase_if(_documents, [](const auto& document) {
        const ElementPtr element = document.second.lock();
        return !element || !element->Parent();
    });
    // Searching for a strictly greater order puts a document behind those of equal order. The
    // index in the root is looked up separately, since the root has other children, such as
    // tooltips.
    const auto after = std::find_if(_documents.begin(), _documents.end(),
                                    [&](const auto& other) { return other.first > sortOrder; });
    const ElementPtr behind = after == _documents.end() ? nullptr : after->second.lock();
    _documents.emplace(after, sortOrder, root);
    _root->Insert(behind ? _root->IndexOf(*behind) : _root->ChildCount(), std::move(root));
}

void Panel::SetSettings(PanelSettings settings) {
    _settings = std::move(settings);
    Resize();
}

void Panel::SetPixels(Vector2 pixels) {
    if (pixels == _pixels) return;
    _pixels = pixels;
    Resize();
}

void Panel::Resize() {
    const Vector2& reference = _settings.Reference;
    _scale = _settings.FixedScale;
    // For 3240 x 729 pixels and the default settings, the width is limited to 729 * 20 / 9 = 1620.
    // The scale is then 1620 / 825 = 1.964, and the root measures 1650 x 371.25 units. Match 0
    // uses the width alone, Match 1 the height alone.
    if (_scale <= 0) {
        // Some window managers allow windows that are wider than any phone. The content has to fit
        // into their height, too.
        constexpr float WidestPhone = 20 / 9.f;
        const float width = std::min(_pixels.x, _pixels.y * WidestPhone);
        _scale = std::exp2((1 - _settings.Match) * std::log2(width / reference.x) +
                           _settings.Match * std::log2(_pixels.y / reference.y));
    }
    // The negated comparison also catches NaN, which arises for a height of 0 with Match 0: the
    // logarithm is minus infinity and gets multiplied by 0.
    if (!(_scale > 0) || std::isinf(_scale)) _scale = 1;  // the picture or the reference is empty
    _root->InlineStyle().SetWidth(_pixels.x / _scale);
    _root->InlineStyle().SetHeight(_pixels.y / _scale);
    // Needed even if the root keeps its size in units: from 825 x 375 to 1650 x 750 pixels, only
    // the scale changes.
    _pictureDirty = true;
}

void Panel::Begin(double seconds) {
    _now += seconds * 1000;
    ++_frame;
    _pointers->TellLostCaptures();
    // The queue is taken out first, so input that a handler pushes waits for the next frame.
    for (const Input& input : std::exchange(_input, {})) {
        std::visit([&](const auto& what) { Handle(what); }, input);
    }
    RunItems();
}

void Panel::Handle(const PointerInput& input) { _pointers->Handle(input); }
void Panel::Handle(const WheelInput& input) { _pointers->Handle(input); }

void Panel::Handle(const KeyInput& input) {
    KeyDownEvent event;
    event.KeyCode = input.KeyCode;
    event.Shift = input.Shift;
    event.Control = input.Control;
    const ElementPtr target = _focused ? _focused : _root;
    Guard("a key handler", [&] { target->Send(event); });
}

void Panel::Handle(const TextInput& input) {
    if (!_focused) return;
    TextInputEvent event;
    event.Text = input.Text;
    const ElementPtr target = _focused;
    Guard("a text handler", [&] { target->Send(event); });
}

void Panel::Finish() {
    _cascade->Step(_now / 1000);
    // Each step can give the others new work, so a round without changes ends the loop. The `|=`
    // makes the later steps run even if an earlier one has changed something.
    for (int round = 0; round < 10; ++round) {
        bool changed = UpdateBindings();
        changed |= _cascade->Update(*_root);
        changed |= FlexLayout::Update(*_root, std::exchange(_unsettled, {}));
        if (!changed) break;
    }
    ++_passes;
    // Accumulates over frames until Paint resets it, so a change isn't lost if a frame isn't
    // painted.
    _pictureChanged |= std::exchange(_pictureDirty, false) ? _renderer->Update(*_root)
                                                           : _renderer->UpdateLiveImages();
}

const DrawList& Panel::Drawn() const { return _renderer->List(); }

const Picture& Panel::Paint() {
    _pictureChanged = false;
    return _renderer->Paint(_pixels, _scale);
}

void Panel::AddBound(Element& element) {
    int& at = element.GetRare().BoundAt;
    if (at >= 0) return;
    at = static_cast<int>(_bound.size());
    _bound.push_back(&element);
}

void Panel::Forget(Element& element) {
    Element::Rare& rare = element.GetRare();
    // Set to null instead of erased, because UpdateBindings may be walking through the list by
    // index. It compacts the list at its end and renumbers BoundAt.
    if (rare.BoundAt >= 0) _bound[rare.BoundAt] = nullptr;
    rare.BoundAt = -1;
    for (const ItemPtr& item : rare.Items) {
        if (!item->_listed) continue;
        item->_listed = false;
        std::replace(_items.begin(), _items.end(), item, ItemPtr());
    }
}

bool Panel::UpdateBindings() {
    bool updated = false;
    bool left = false;
    for (size_t i = 0; i < _bound.size(); ++i) {
        Element* element = _bound[i];
        if (!element) {
            left = true;
            continue;
        }
        auto& bindings = element->_rare->Bindings;
        for (size_t j = 0; j < bindings.size(); ++j) {
            auto& bound = bindings[j];
            // The source is searched again only if some data source was set or moved since the
            // last look. The hash is read each time, because data can change without notice.
            const DataPtr& source =
                bound.ResolvedAt == _dataChanges ? bound.Source : element->ResolvedDataSource();
            const int64_t hash = source ? source->GetViewHashCode() : 0;
            const bool same = !bound.Fresh && source == bound.Source && hash == bound.Hash;
            bound.ResolvedAt = _dataChanges;
            if (same) continue;
            bound.Fresh = false;
            bound.Source = source;
            bound.Hash = hash;
            updated = true;
            // Kept alive, because the update may remove the binding or the element.
            const ElementPtr keep = element->shared_from_this();
            // Copies, because the update may change the list of bindings and leave `bound`
            // dangling.
            const DataPtr is = bound.Source;
            const BindingPtr binding = bound.Is;
            const std::string id = bound.Id;
            Guard("a binding", [&] {
                const BindingResult result =
                    binding->Update({*element, id, binding->SourcePath, is});
                if (result.Status == BindingStatus::Failure) engine::Log::Warning(result.Message);
            });
            // The handler has detached the element. If it was added again, it has a new entry at
            // the end, which the loop still reaches.
            if (_bound[i] != element) break;
        }
    }
    if (left) {
        std::erase(_bound, nullptr);
        for (size_t i = 0; i < _bound.size(); ++i) {
            _bound[i]->_rare->BoundAt = static_cast<int>(i);
        }
    }
    return updated;
}

void Panel::SetFocus(Element* element) {
    if (element == _focused.get()) return;
    // The new focus is stored before any event is sent. If the focus-out handler moves the focus
    // again, the nested call has sent its own events, and the check below skips the outdated
    // focus-in.
    const ElementPtr old = std::exchange(_focused, element ? element->shared_from_this() : nullptr);
    const ElementPtr now = _focused;
    if (old) {
        old->SetState(Element::Focused, false);
        Guard("a focus-out handler", [&] { old->Send(FocusOutEvent()); });
    }
    if (now && now == _focused) {
        now->SetState(Element::Focused, true);
        Guard("a focus-in handler", [&] { now->Send(FocusInEvent()); });
    }
}

void Panel::Leaving(Element& subtree) {
    _pointers->Leaving(subtree);
    if (_focused && subtree.Contains(*_focused)) SetFocus(nullptr);
}

const Vector2* Panel::PointerPosition(int pointerId) const {
    return _pointers->PositionOf(pointerId);
}

Element* Panel::Captor(int pointerId) const { return _pointers->Captor(pointerId); }

Element* Panel::Pick(Vector2 point) {
    const auto pick = [](const auto& self, Element& e, Vector2 inParent) -> Element* {
        if (!e.IsDisplayed()) return nullptr;
        const Vector2 local = e.ToParent().Inverse().Apply(inParent);
        const bool inside = e.ContainsPoint(local);
        // Children may reach beyond their parent and are still found there, unless the parent
        // hides its overflow. They are tried from last to first, before the parent itself.
        if (!inside && e._style.Overflow == Overflow::Hidden) return nullptr;
        for (size_t i = e._parts.size(); i-- > 0;) {
            if (Element* hit = self(self, *e._parts[i], local)) return hit;
        }
        const bool takes =
            e._picking == Picking::Position && inside && e._style.Visibility == Visibility::Visible;
        return takes ? &e : nullptr;
    };
    return pick(pick, *_root, point);
}

void Element::Repaint() {
    _dirtyDrawing = true;
    MarkPlaced();
}

void Element::MarkPlaced() {
    assert(base::MainThread::IsCurrent());
    if (_panel) _panel->_pictureDirty = true;
}

}  // namespace toolkit
