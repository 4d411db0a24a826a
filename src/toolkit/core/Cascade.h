#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "toolkit/core/StyleSheet.h"
#include "toolkit/core/Transitions.h"

namespace toolkit {

/// Which elements may need new styles after a change of a class or state.
enum class Reach : uint8_t { None, Element, Subtree };

/// Matches the style rules with a panel's elements and computes their resolved styles. Only
/// processes the elements that are affected by a change.
class Cascade {
public:
    Cascade();
    ~Cascade();

    Reach ReachOf(Atom className) const {
        return className.Id() < _classes.size() ? _classes[className.Id()] : Reach::None;
    }
    Reach ReachOfState(uint8_t state) const;

    /// Updates the running transitions to the time `now`, in seconds.
    void Step(double now) { _transitions.Step(now); }
    /// Returns whether any style had to be updated.
    bool Update(Element& root);

private:
    struct Candidate {
        uint64_t Order;  // specificity, then the position in the sheets
        const StyleRule* Rule;
    };
    struct Scope;
    struct Pass;

    Scope& ScopeOf(Scope& outer, const std::vector<StyleSheetPtr>& sheets);
    void Visit(Element& element, Scope* scope, bool restyle, bool subtree);
    /// Returns whether an inherited property has changed.
    bool Restyle(Element& element, const Scope& scope);
    void Collect(const std::vector<Candidate>* candidates, const Element& element);
    static bool Matches(const StyleRule& rule, const Element& element);

    std::unique_ptr<Scope> _outermost;
    std::vector<Reach> _classes;  // by atom id
    Reach _states[8] = {};        // by bit of the state
    std::vector<Candidate> _matched;
    Transitions _transitions;
    std::vector<ElementPtr> _customChanged;
};

}  // namespace toolkit
