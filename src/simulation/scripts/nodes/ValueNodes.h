#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that calculate a value from other values.
namespace simulation {

class ConstantNode : public TrovValueNode {
public:
    SerializedTrovVariable Value;
    OBJECT_FIELDS(ConstantNode, TrovValueNode, Value)

    /// Creates the array if the value is one. It belongs to the script.
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Division by zero results in zero, and the remainder is then the dividend.
class MathNode : public TrovValueNode_2Children {
public:
    MathOperation Operation{};
    OBJECT_FIELDS(MathNode, TrovValueNode_2Children, Operation)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Evaluates `B` only if `A` alone doesn't determine the result.
class LogicNode : public TrovValueNode_2Children {
public:
    LogicOperation Operation{};
    OBJECT_FIELDS(LogicNode, TrovValueNode_2Children, Operation)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Compares numbers by size, or values of any type for equality.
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

/// Limits `A` to the range from `B` to `C`.
class ClampNode : public TrovValueNode_3Children {
public:
    OBJECT_FIELDS(ClampNode, TrovValueNode_3Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return Clamp(ctx.GetFP(A), ctx.GetFP(B), ctx.GetFP(C));
    }
};

/// Returns a new random value each time it is read.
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

/// Compares or joins the array `A` and `B`, which is an array or a single asset. Unless
/// `ExactMatchOnly` is set, an array also contains a tag if it has one of the tag's descendants.
class ArrayOperationsNode : public TrovValueNode_2Children {
public:
    ArrayOperation Operation{};
    bool ExactMatchOnly = false;
    OBJECT_FIELDS(ArrayOperationsNode, TrovValueNode_2Children, Operation, ExactMatchOnly)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Returns whether the array contains the tag or one of its descendants.
class ContainsDescendantNode : public TrovValueNode {
public:
    InputValuePort Array, Tag;
    OBJECT_FIELDS(ContainsDescendantNode, TrovValueNode, Array, Tag)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

}  // namespace simulation
