/*
 * Runs work that spans several frames as a tree of nodes, and builds such trees. Tick initializes
 * a node that is Ready, updates it, and terminates it once its status is no longer Running.
 * Sequences and selectors are one class that differs only in the child status after which it goes
 * on. The builder keeps a stack of open composites; a new node goes into the innermost one, or
 * becomes the root if none is open.
 */
#include "game/flow/BehaviourTree.h"

#include "base/Exception.h"

namespace game {

using enum BehaviourStatus;

BehaviourStatus BehaviourNode::Tick(GameStateContext& context) {
    if (_status == Ready) OnInitialize(context);
    const BehaviourStatus status = OnUpdate(context);
    // Ready marks a node that hasn't started, so storing it here would initialize the node again
    // in the next tick.
    if (status == Ready) throw base::InvalidOperationError(_name + " returned the status Ready");
    _status = status;
    if (status != Running) OnTerminate(status);
    return status;
}

void BehaviourNode::Reset() {
    // A node that hasn't run since its last reset gets no OnReset call.
    if (_status == Ready) return;
    OnReset(_status);
    _status = Ready;
}

const std::vector<BehaviourNodePtr>& BehaviourNode::Children() const {
    // Static, because the returned reference must outlive the call.
    static const std::vector<BehaviourNodePtr> none;
    return none;
}

// Ticks its children in order. Going on after Succeeded makes it a sequence, going on after Failed
// a selector.
class BehaviourTreeBuilder::Composite : public BehaviourNode {
public:
    Composite(std::string name, BehaviourStatus goesOnAfter)
        : BehaviourNode(std::move(name)), _goesOnAfter(goesOnAfter) {}

    const std::vector<BehaviourNodePtr>& Children() const override { return _children; }
    void Add(BehaviourNodePtr child) { _children.push_back(std::move(child)); }

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override {
        // A running child leaves _current in place, so the next tick resumes there. If the first
        // child succeeds and the second is running, a sequence ticks only the second next time.
        for (; _current < _children.size(); ++_current) {
            const BehaviourStatus status = _children[_current]->Tick(context);
            if (status != _goesOnAfter) return status;
        }
        // Reached when no child stopped the loop, so an empty sequence succeeds and an empty
        // selector fails.
        return _goesOnAfter;
    }
    // The children are reset as soon as the composite ends, so their status reads Ready
    // afterwards. Ticking the composite again starts from the first child.
    void OnTerminate(BehaviourStatus) override { StartOver(); }
    void OnReset(BehaviourStatus) override { StartOver(); }

private:
    void StartOver() {
        for (const auto& child : _children) child->Reset();
        _current = 0;
    }

    const BehaviourStatus _goesOnAfter;
    std::vector<BehaviourNodePtr> _children;
    size_t _current = 0;
};

namespace {

class ActionNode : public BehaviourNode {
public:
    ActionNode(std::string name, BehaviourAction action)
        : BehaviourNode(std::move(name)), _action(std::move(action)) {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override { return _action(context); }

private:
    const BehaviourAction _action;
};

}  // namespace

BehaviourTreeBuilder& BehaviourTreeBuilder::Sequence(std::string name) {
    return Open(std::move(name), Succeeded);
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Selector(std::string name) {
    return Open(std::move(name), Failed);
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Open(std::string name, BehaviourStatus goesOnAfter) {
    auto composite = std::make_shared<Composite>(std::move(name), goesOnAfter);
    // Must come before the push; otherwise the composite would be the innermost open node and be
    // added to itself.
    Add(composite);
    _open.push_back(std::move(composite));
    return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Do(std::string name, BehaviourAction action) {
    return Add(std::make_shared<ActionNode>(std::move(name), std::move(action)));
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Do(std::string name, std::function<void()> action) {
    // Wraps the action so that it succeeds in its first tick. If the leaf is ticked again, the
    // action runs again.
    return Do(std::move(name), [action = std::move(action)](GameStateContext&) {
        action();
        return Succeeded;
    });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Add(BehaviourNodePtr node) {
    if (!_open.empty()) {
        _open.back()->Add(std::move(node));
    } else if (_root) {
        throw base::InvalidOperationError("A tree can have only one root; can't add " +
                                          node->Name());
    } else {
        _root = std::move(node);
    }
    return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::End() {
    if (_open.empty()) throw base::InvalidOperationError("No node is open");
    _open.pop_back();
    return *this;
}

BehaviourNodePtr BehaviourTreeBuilder::Build() {
    // Each Sequence and Selector needs its own End, including the root. A single leaf is a valid
    // tree as well.
    if (!_open.empty() || !_root)
        throw base::InvalidOperationError("The tree has open nodes or no root");
    // Moving the root out empties the builder, so a second Build throws unless a new root has been
    // added.
    return std::move(_root);
}

}  // namespace game
