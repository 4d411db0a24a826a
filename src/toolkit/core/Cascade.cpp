/*
 * Works out the styles of elements whose style flags are set, walking down from the root so that a
 * parent is finished before its parts inherit from it. Visit decides which elements need work and
 * which Scope applies to them. Restyle gathers candidate rules from the scope's tables, applies
 * them in order and compares the result with the old style to ask for layout or repainting.
 * ScopeOf also records how far a change of a class or state can reach. Custom-style events are
 * queued during the walk and sent after it.
 */
#include "toolkit/core/Cascade.h"

#include <algorithm>
#include <bit>

#include "base/Unhandled.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"

namespace toolkit {

/// The style sheets that apply to a part of the tree, with their rules indexed by the name, class
/// or type that the element itself must have. Scopes are kept as long as the panel, one for each
/// combination of sheets.
struct Cascade::Scope {
    using Table = std::unordered_map<Atom, std::vector<Candidate>>;

    std::vector<StyleSheetPtr> Sheets;
    Table ByName, ByClass, ByType;
    // Rules whose own part has no name, class or type, such as `:focus`. They are tested against
    // each element restyled in the scope.
    std::vector<Candidate> Others;
    std::vector<std::unique_ptr<Scope>> Inner;

    static const std::vector<Candidate>* Find(const Table& table, Atom key) {
        const auto found = table.find(key);
        return found == table.end() ? nullptr : &found->second;
    }
};

Cascade::Cascade() : _outermost(std::make_unique<Scope>()) {}
Cascade::~Cascade() = default;

// Expects a single bit: state 4 has two trailing zeros and reads _states[2]. For 0 the index would
// be 8, past the end.
Reach Cascade::ReachOfState(uint8_t state) const { return _states[std::countr_zero(state)]; }

Cascade::Scope& Cascade::ScopeOf(Scope& outer, const std::vector<StyleSheetPtr>& sheets) {
    std::vector<StyleSheetPtr> all = outer.Sheets;
    // A sheet that already applies keeps its position, so that later ones still override it.
    for (const StyleSheetPtr& sheet : sheets) {
        if (std::find(all.begin(), all.end(), sheet) == all.end()) all.push_back(sheet);
    }
    // Sheets are only appended above, so an equal size means that nothing new was added.
    if (all.size() == outer.Sheets.size()) return outer;
    for (const auto& inner : outer.Inner) {
        if (inner->Sheets == all) return *inner;
    }

    Scope& scope = *outer.Inner.emplace_back(std::make_unique<Scope>());
    scope.Sheets = std::move(all);
    uint64_t order = 0;
    for (const StyleSheetPtr& sheet : scope.Sheets) {
        for (const StyleRule& rule : sheet->Rules()) {
            // The specificity fills the high 32 bits and the running position the low ones.
            // Specificity 2 at position 0 thus sorts after specificity 1 at position 900, and no
            // two orders are equal.
            const Candidate candidate{uint64_t{rule.Specificity} << 32 | order++, &rule};
            // The first part of a selector is for the element itself, the others for its
            // ancestors. The rule is filed under one key only; Matches checks the remaining
            // conditions.
            const Compound& own = rule.Selector.front();
            (!own.Name.Empty()      ? scope.ByName[own.Name]
             : !own.Classes.empty() ? scope.ByClass[own.Classes.front()]
             : !own.Type.Empty()    ? scope.ByType[own.Type]
                                    : scope.Others)
                .push_back(candidate);
            for (const Compound& part : rule.Selector) {
                // A class or state in an ancestor's part affects styles further down. In
                // `.ui-toggle:checked > .ui-toggle__mark`, the checked state reaches the subtree,
                // but ui-toggle__mark only the element. The wider reach wins when rules differ.
                const Reach reach = &part == &own ? Reach::Element : Reach::Subtree;
                for (const Atom name : part.Classes) {
                    if (name.Id() >= _classes.size()) _classes.resize(name.Id() + 1);
                    _classes[name.Id()] = std::max(_classes[name.Id()], reach);
                }
                for (int bit = 0; bit < 8; ++bit) {
                    if (part.States >> bit & 1) _states[bit] = std::max(_states[bit], reach);
                }
            }
        }
    }
    return scope;
}

bool Cascade::Matches(const StyleRule& rule, const Element& element) {
    const auto fits = [](const Compound& part, const Element& e) {
        if (!part.Type.Empty() && part.Type != e._type) return false;
        if (!part.Name.Empty() && part.Name != e._name) return false;
        if ((part.States & e._states) != part.States) return false;
        return std::all_of(part.Classes.begin(), part.Classes.end(),
                           [&](Atom name) { return e.HasClass(name); });
    };
    // If the rest of the selector doesn't match, continues the search with the next ancestor.
    const auto climb = [&](auto& self, size_t i, const Element* e) -> bool {
        if (i == rule.Selector.size()) return true;
        const Compound& part = rule.Selector[i];
        // For `.a > .b .c`, a near .b whose parent isn't .a is passed over and the loop tries the
        // next .b further up. A part with IsParent gets one try, with the element directly above.
        for (; e; e = e->_parent) {
            if (fits(part, *e) && self(self, i + 1, e->_parent)) return true;
            if (part.IsParent) return false;
        }
        return false;
    };
    return fits(rule.Selector.front(), element) && climb(climb, 1, element._parent);
}

void Cascade::Collect(const std::vector<Candidate>* candidates, const Element& element) {
    if (!candidates) return;
    for (const Candidate& candidate : *candidates) {
        if (Matches(*candidate.Rule, element)) _matched.push_back(candidate);
    }
}

bool Cascade::Restyle(Element& e, const Scope& scope) {
    _matched.clear();
    if (!scope.Sheets.empty()) {
        if (!e._name.Empty()) Collect(Scope::Find(scope.ByName, e._name), e);
        for (const Atom name : e._classes) Collect(Scope::Find(scope.ByClass, name), e);
        Collect(Scope::Find(scope.ByType, e._type), e);
        Collect(&scope.Others, e);
        std::sort(_matched.begin(), _matched.end(),
                  [](const Candidate& a, const Candidate& b) { return a.Order < b.Order; });
    }

    // Built from scratch, with only text and ink taken from the parent, so a rule that no longer
    // matches leaves nothing behind.
    Resolved style;
    if (e._parent) {
        static_cast<TextStyle&>(style) = e._parent->_style;
        static_cast<InkStyle&>(style) = e._parent->_style;
    }
    CustomStyles custom;
    const std::vector<Transition>* transitions = nullptr;
    for (const Candidate& match : _matched) {
        for (const Declaration& declaration : *match.Rule->Declarations) Apply(declaration, style);
        // The last matching rule with transitions replaces the whole list; lists aren't merged.
        if (match.Rule->Transitions) transitions = match.Rule->Transitions.get();
        if (!match.Rule->Custom) continue;
        for (const auto& [name, value] : *match.Rule->Custom) {
            const auto same = std::find_if(custom.begin(), custom.end(),
                                           [&](const auto& known) { return known.first == name; });
            same == custom.end() ? void(custom.emplace_back(name, value))
                                 : void(same->second = value);
        }
    }
    for (const Declaration& declaration : e._inline.All()) Apply(declaration, style);
    // Skipped until _customSent is set below, so a first style applies at once. An element still
    // in transition is passed on even if its rules no longer give a list.
    if ((transitions || e._inTransition) && e._customSent) _transitions.Hold(e, style, transitions);

    const bool text = static_cast<TextStyle&>(style) != static_cast<TextStyle&>(e._style);
    const bool ink = static_cast<InkStyle&>(style) != static_cast<InkStyle&>(e._style);
    const bool box = static_cast<BoxStyle&>(style) != static_cast<BoxStyle&>(e._style);
    const bool paint = static_cast<PaintStyle&>(style) != static_cast<PaintStyle&>(e._style);
    const bool place = static_cast<PlaceStyle&>(style) != static_cast<PlaceStyle&>(e._style);
    if (text || ink || box || paint || place) e._style = std::move(style);
    // Layout is requested only for box changes, or for text changes if _measures is set. A change
    // of place alone causes neither layout nor repainting here.
    if (box || (text && e._measures)) e.MarkForLayout();
    if (text || ink || box || paint) e.Repaint();
    if (place) e.MarkPlaced();

    // The first pass queues the event even without custom values. The shared pointer keeps the
    // element alive until Update sends it.
    if (custom != e._custom || !e._customSent) {
        e._customSent = true;
        e._custom = std::move(custom);
        if (!e._style.BackgroundShape.Empty()) e.Repaint();
        if (e._handlers) _customChanged.push_back(e.shared_from_this());
    }
    return text || ink;
}

// `restyle` covers just this element and is passed on only while inherited values keep changing,
// whereas `subtree` holds all the way down.
void Cascade::Visit(Element& element, Scope* scope, bool restyle, bool subtree) {
    const uint8_t dirty = element._dirtyStyle;
    element._dirtyStyle = 0;
    subtree |= (dirty & Element::Subtree) != 0;
    // Needed even if this element keeps its style, since its descendants are matched in this
    // scope.
    if (element._rare && !element._rare->Sheets.empty()) {
        scope = &ScopeOf(*scope, element._rare->Sheets);
    }
    bool inherited = false;
    if (restyle || subtree || dirty & Element::Self) {
        const bool disabled =
            element._disabled || (element._parent && element._parent->_states & Element::Disabled);
        // Settled before matching, so that `:disabled` rules see it. Parts take over a change only
        // if they are restyled, too.
        element._states =
            disabled ? element._states | Element::Disabled : element._states & ~Element::Disabled;
        inherited = Restyle(element, *scope);
    }
    if (!inherited && !subtree && !(dirty & Element::Below)) return;
    for (const ElementPtr& part : element._parts) {
        if (inherited || subtree || part->_dirtyStyle) Visit(*part, scope, inherited, subtree);
    }
}

bool Cascade::Update(Element& root) {
    if (!root._dirtyStyle) return false;
    Visit(root, _outermost.get(), false, false);
    // Runs after the walk, so handlers can change the tree without disturbing it. An element that
    // has left its panel by then is skipped.
    for (const ElementPtr& element : std::exchange(_customChanged, {})) {
        if (!element->GetPanel()) continue;
        try {
            element->Send(CustomStyleEvent());
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "a custom-style handler");
        }
    }
    return true;
}

}  // namespace toolkit
