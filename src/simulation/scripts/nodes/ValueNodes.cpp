/*
 * Calculates outputs on demand: a read of a node evaluates its input ports through the context and
 * returns the result without caching it. Array constants are the exception, as they are created
 * once at initialization and then found through the script's data store. In the nodes that switch
 * over an operation, a value outside the listed cases gives an empty variable.
 */
#include "simulation/scripts/nodes/ValueNodes.h"

#include "simulation/variables/Tags.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

// Must run before the first `GetOutput` of an array constant, which reads back the entity stored
// here.
void ConstantNode::Initialize(ExecutionContext& ctx) const {
    if (Value.VariableType != VariableType::ArrayPtr) return;
    const TrovVariable array = Value.Load(ctx.F, ctx.ScriptEntity);
    ctx.SetDataStoreEntity(*this, array.GetPointer().ContainerEntity);
}

TrovVariable ConstantNode::GetOutput(ExecutionContext& ctx) const {
    if (Value.VariableType != VariableType::ArrayPtr) {
        // The qualified call selects the base class's `Load`, which needs neither a frame nor a
        // script entity.
        return Value.SerializedTrovVariableLeaf::Load();
    }
    // This wraps the stored entity without copying elements, so readers share one array and see
    // each other's changes.
    return VariableArrayPtr{ctx.GetDataStoreEntity(*this)};
}

TrovVariable MathNode::GetOutput(ExecutionContext& ctx) const {
    const FP a = ctx.GetFP(A);
    const FP b = ctx.GetFP(B);
    switch (Operation) {
        case MathOperation::Add:
            return a + b;
        case MathOperation::Subtract:
            return a - b;
        case MathOperation::Multiply:
            return a * b;
        case MathOperation::Divide:
            return a / b;
        case MathOperation::Modulo:
            // An integer remainder by zero is undefined, so this must come before the next line.
            if (b == 0) return a;
            // Both raw values have the same scale, so their remainder has it too: at a scale of
            // 100, 7.5 % 2 is 750 % 200 = 150, or 1.5. The sign follows the dividend. A raw
            // divisor of -1 is handled separately because the lowest integer % -1 overflows, and
            // the remainder is 0 anyway.
            return FP::FromRaw(b.Raw() == -1 ? 0 : a.Raw() % b.Raw());
    }
    return {};
}

TrovVariable LogicNode::GetOutput(ExecutionContext& ctx) const {
    const bool a = ctx.GetBool(A);
    switch (Operation) {
        case LogicOperation::And:
            return a && ctx.GetBool(B);
        case LogicOperation::Or:
            return a || ctx.GetBool(B);
        case LogicOperation::Not:
            return !a;
        case LogicOperation::XOR:
            return a != ctx.GetBool(B);
        case LogicOperation::NOr:
            return !(a || ctx.GetBool(B));
        case LogicOperation::NAnd:
            return !(a && ctx.GetBool(B));
    }
    return {};
}

TrovVariable ComparisonNode::GetOutput(ExecutionContext& ctx) const {
    const TrovVariable a = ctx.GetValue(A);
    const TrovVariable b = ctx.GetValue(B);
    switch (Comparison) {
        case ComparisonType::LessThan:
            return a.GetFP() < b.GetFP();
        case ComparisonType::GreaterThan:
            return a.GetFP() > b.GetFP();
        case ComparisonType::EqualTo:
            return a == b;
        case ComparisonType::LessThanOrEqual:
            return a.GetFP() <= b.GetFP();
        case ComparisonType::GreaterThanOrEqual:
            return a.GetFP() >= b.GetFP();
        case ComparisonType::NotEqualTo:
            return a != b;
    }
    return {};
}

TrovVariable RandomNode::GetOutput(ExecutionContext& ctx) const {
    // The session belongs to the frame, so an additional or omitted read shifts the random numbers
    // that follow.
    RngSession& random = ctx.F.RngSession();
    if (!IntegerOnly) return random.NextInclusive(MinInclusive, MaxInclusive);
    // `Next` excludes its upper bound, hence the + 1: a range of 1 to 3 calls `Next(1, 4)`.
    return FP(random.Next(MinInclusive.ToInt(), MaxInclusive.ToInt() + 1));
}

TrovVariable ArrayOperationsNode::GetOutput(ExecutionContext& ctx) const {
    const Frame& f = ctx.F;
    const VariableArrayPtr a = ctx.GetArray(A);
    const TrovVariable b = ctx.GetValue(B);
    const bool isSingle = b.Type == VariableType::Asset_Ref;

    if (Operation == ArrayOperation::Concat) {
        // The result is a new array, so the inputs stay unchanged. Elements of `A` come first, and
        // duplicates are kept.
        const VariableArrayPtr joined = VariableArray::CreateTemporary(ctx.F);
        const auto list = VariableArray::Resolve(f, joined);
        for (const TrovVariable& each : VariableArray::Resolve(f, a)) list.Add(each);
        if (isSingle) {
            list.Add(b);
        } else {
            for (const TrovVariable& each : VariableArray::Resolve(f, b.GetPointer())) {
                list.Add(each);
            }
        }
        return joined;
    }
    // Descendants exist just for tags, so values that aren't asset references are compared exactly
    // in either mode.
    const auto contains = [&](VariableArrayPtr array, const TrovVariable& value) {
        return ExactMatchOnly || value.Type != VariableType::Asset_Ref
                   ? VariableArray::Resolve(f, array).Contains(value)
                   : TagUtils::ContainsDescendant(f, array, AssetRef<Tag>(value.GetAsset()));
    };
    if (isSingle) return contains(a, b);
    // Stop at the first element that determines the result.
    const bool deciding = Operation == ArrayOperation::ContainsAny;
    // Looks up the elements of `A` in `B`. For {x, y} and {y, z}, `ContainsAny` passes over x and
    // returns true at y, while the other operation returns false at x. If `A` is empty, the result
    // is false for `ContainsAny` and true otherwise.
    for (const TrovVariable& each : VariableArray::Resolve(f, a)) {
        if (contains(b.GetPointer(), each) == deciding) return deciding;
    }
    return !deciding;
}

TrovVariable ContainsDescendantNode::GetOutput(ExecutionContext& ctx) const {
    // The type needs its namespace here because the port `Tag` hides it.
    return TagUtils::ContainsDescendant(ctx.F, ctx.GetArray(Array),
                                        AssetRef<simulation::Tag>(ctx.GetValue(Tag).GetAsset()));
}

}  // namespace simulation
