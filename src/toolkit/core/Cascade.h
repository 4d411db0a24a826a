#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "toolkit/core/StyleSheet.h"
#include "toolkit/core/Transitions.h"

namespace toolkit {

/// Whose styles may change with a class or state.
enum class Reach : uint8_t { None, Element, Subtree };

/// Finds the rules that match a panel's elements and works out their resolved styles, only for
/// those that something has changed for.
class Cascade {
public:
    Cascade();
    ~Cascade();

    Reach ReachOf(Atom className) const {
        return className.Id() < _classes.size() ? _classes[className.Id()] : Reach::None;
    }
    Reach ReachOfState(uint8_t state) const;

    /// Takes the styles in transition to where they are at `now`, in seconds.
    void Step(double now) { _transitions.Step(now); }
    /// Whether there was something to do.
    bool Update(Element& root);

private:
    struct Candidate {
        uint64_t Order;  // specificity, then the place among the sheets
        const StyleRule* Rule;
    };
    struct Scope;
    struct Pass;

    Scope& ScopeOf(Scope& outer, const std::vector<StyleSheetPtr>& sheets);
    void Visit(Element& element, Scope* scope, bool restyle, bool subtree);
    /// Whether an inherited property changed.
    bool Restyle(Element& element, const Scope& scope);
    void Collect(const std::vector<Candidate>* candidates, const Element& element);
    static bool Matches(const StyleRule& rule, const Element& element);

    std::unique_ptr<Scope> _outermost;
    std::vector<Reach> _classes;  // by atom
    Reach _states[8] = {};        // by bit
    std::vector<Candidate> _matched;
    Transitions _transitions;
    std::vector<ElementPtr> _customChanged;
};

}  // namespace toolkit
