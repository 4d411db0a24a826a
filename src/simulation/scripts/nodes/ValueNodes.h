#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that work out a value from other values.
namespace simulation {

class ConstantNode : public TrovValueNode {
public:
    SerializedTrovVariable Value;
    OBJECT_FIELDS(ConstantNode, TrovValueNode, Value)

    /// An array belongs to the script.
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Division by zero gives zero, and its remainder the dividend.
class MathNode : public TrovValueNode_2Children {
public:
    MathOperation Operation{};
    OBJECT_FIELDS(MathNode, TrovValueNode_2Children, Operation)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Asks for `B` only if `A` doesn't decide alone.
class LogicNode : public TrovValueNode_2Children {
public:
    LogicOperation Operation{};
    OBJECT_FIELDS(LogicNode, TrovValueNode_2Children, Operation)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Orders numbers; any values may be equal.
class ComparisonNode : public TrovValueNode_2Children {
public:
    ComparisonType Comparison{};
    OBJECT_FIELDS(ComparisonNode, TrovValueNode_2Children, Comparison)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

class MinNode : public TrovValueNode_2Children {
public:
    OBJECT_FIELDS(MinNode, TrovValueNode_2Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return Min(ctx.GetFP(A), ctx.GetFP(B));
    }
};

class MaxNode : public TrovValueNode_2Children {
public:
    OBJECT_FIELDS(MaxNode, TrovValueNode_2Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return Max(ctx.GetFP(A), ctx.GetFP(B));
    }
};

/// `A`, between `B` and `C`.
class ClampNode : public TrovValueNode_3Children {
public:
    OBJECT_FIELDS(ClampNode, TrovValueNode_3Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return Clamp(ctx.GetFP(A), ctx.GetFP(B), ctx.GetFP(C));
    }
};

/// Draws anew whenever it is asked.
class RandomNode : public TrovValueNode {
public:
    FP MinInclusive, MaxInclusive;
    bool IntegerOnly = false;
    OBJECT_FIELDS(RandomNode, TrovValueNode, MinInclusive, MaxInclusive, IntegerOnly)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

class ComposeVectorNode : public TrovValueNode {
public:
    InputValuePort X, Y, Z;
    OBJECT_FIELDS(ComposeVectorNode, TrovValueNode, X, Y, Z)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return FPVector3{ctx.GetFP(X), ctx.GetFP(Y), ctx.GetFP(Z)};
    }
};

/// Compares or joins the array `A` and `B`, an array or a single asset. Unless only exact matches
/// count, a tag is also matched by those below it.
class ArrayOperationsNode : public TrovValueNode_2Children {
public:
    ArrayOperation Operation{};
    bool ExactMatchOnly = false;
    OBJECT_FIELDS(ArrayOperationsNode, TrovValueNode_2Children, Operation, ExactMatchOnly)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Whether the array has the tag, or one below it.
class ContainsDescendantNode : public TrovValueNode {
public:
    InputValuePort Array, Tag;
    OBJECT_FIELDS(ContainsDescendantNode, TrovValueNode, Array, Tag)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

}  // namespace simulation
