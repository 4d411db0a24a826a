#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {

struct GameStateContext;

enum class BehaviourStatus { Ready, Running, Succeeded, Failed };

/// A piece of work that is ticked once a frame until it ends. Trees hold their nodes with others
/// who want to read something of a step. Main thread.
class BehaviourNode {
public:
    explicit BehaviourNode(std::string name) : _name(std::move(name)) {}
    BehaviourNode(const BehaviourNode&) = delete;
    virtual ~BehaviourNode() = default;

    const std::string& Name() const { return _name; }
    BehaviourStatus Status() const { return _status; }

    /// A node that has ended isn't initialised again before a `Reset`, only updated.
    BehaviourStatus Tick(GameStateContext& context);
    void Reset();

    virtual const std::vector<std::shared_ptr<BehaviourNode>>& Children() const;

protected:
    virtual void OnInitialize(GameStateContext& context) {}
    /// Anything but `Ready`.
    virtual BehaviourStatus OnUpdate(GameStateContext& context) = 0;
    virtual void OnTerminate(BehaviourStatus status) {}
    virtual void OnReset(BehaviourStatus lastStatus) {}

private:
    const std::string _name;
    BehaviourStatus _status = BehaviourStatus::Ready;
};

using BehaviourNodePtr = std::shared_ptr<BehaviourNode>;
using BehaviourAction = std::function<BehaviourStatus(GameStateContext&)>;

/// Puts a tree together:
///
///     BehaviourTreeBuilder().Sequence("enter").Add<Behaviour_LoadScene>("boot").End().Build()
class BehaviourTreeBuilder {
public:
    /// Runs its children in order, in the same tick as long as they succeed, up to the first one
    /// that fails.
    BehaviourTreeBuilder& Sequence(std::string name);
    /// The same up to the first one that succeeds.
    BehaviourTreeBuilder& Selector(std::string name);
    /// A leaf that calls `action` in each tick.
    BehaviourTreeBuilder& Do(std::string name, BehaviourAction action);
    /// One that succeeds at once.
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
