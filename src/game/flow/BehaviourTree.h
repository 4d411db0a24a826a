#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {

struct GameStateContext;

enum class BehaviourStatus { Ready, Running, Succeeded, Failed };

/// A node of a behavior tree: a piece of work that is ticked once a frame until it succeeds or
/// fails. Nodes are shared, so that other code can hold on to a step and read its results. Main
/// thread only.
class BehaviourNode {
public:
    explicit BehaviourNode(std::string name) : _name(std::move(name)) {}
    BehaviourNode(const BehaviourNode&) = delete;
    virtual ~BehaviourNode() = default;

    const std::string& Name() const { return _name; }
    BehaviourStatus Status() const { return _status; }

    /// Runs the node for one frame. `OnInitialize` is called only in the first tick after
    /// construction or `Reset`; ticking a node that has ended calls just `OnUpdate` again.
    BehaviourStatus Tick(GameStateContext& context);
    void Reset();

    virtual const std::vector<std::shared_ptr<BehaviourNode>>& Children() const;

protected:
    virtual void OnInitialize(GameStateContext& context) {}
    /// Does the work of one frame. Returns any status but `Ready`.
    virtual BehaviourStatus OnUpdate(GameStateContext& context) = 0;
    virtual void OnTerminate(BehaviourStatus status) {}
    virtual void OnReset(BehaviourStatus lastStatus) {}

private:
    const std::string _name;
    BehaviourStatus _status = BehaviourStatus::Ready;
};

using BehaviourNodePtr = std::shared_ptr<BehaviourNode>;
using BehaviourAction = std::function<BehaviourStatus(GameStateContext&)>;

/// Builds a behavior tree:
///
///     BehaviourTreeBuilder().Sequence("enter").Add<Behaviour_LoadScene>("boot").End().Build()
class BehaviourTreeBuilder {
public:
    /// Opens a sequence, which runs its children in order until one of them fails. As long as they
    /// succeed at once, they run in the same tick.
    BehaviourTreeBuilder& Sequence(std::string name);
    /// Opens a selector, which runs its children in order until one of them succeeds.
    BehaviourTreeBuilder& Selector(std::string name);
    /// Adds a leaf that calls `action` in each tick and takes its status.
    BehaviourTreeBuilder& Do(std::string name, BehaviourAction action);
    /// Adds a leaf that calls `action` once and succeeds.
    BehaviourTreeBuilder& Do(std::string name, std::function<void()> action);

    BehaviourTreeBuilder& Add(BehaviourNodePtr node);
    template <class Step, class... Args>
    BehaviourTreeBuilder& Add(Args&&... args) {
        return Add(std::make_shared<Step>(std::forward<Args>(args)...));
    }

    /// Closes the innermost sequence or selector.
    BehaviourTreeBuilder& End();
    BehaviourNodePtr Build();

private:
    class Composite;
    BehaviourTreeBuilder& Open(std::string name, BehaviourStatus goesOnAfter);

    BehaviourNodePtr _root;
    std::vector<std::shared_ptr<Composite>> _open;
};

}  // namespace game
