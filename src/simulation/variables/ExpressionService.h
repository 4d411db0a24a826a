#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// Evaluates expressions in content. The game has no evaluator of its own, but a program that runs
/// simulations may install one.
struct IExpressionEvaluator {
    virtual ~IExpressionEvaluator() = default;
    virtual FP EvaluateExpressionToFP(std::string_view id, std::string_view expression,
                                      std::string_view parameterSignature,
                                      std::span<const TrovVariable> parameters) = 0;
};

class ExpressionService : public AssetObject {
public:
    OBJECT_FIELDS(ExpressionService, AssetObject)

    /// Returns the service that the simulation's settings refer to, or null if there is none.
    static const ExpressionService* Get(const Frame& f);
    /// Sets the evaluator for all simulations. Must be called before they start.
    static void SetExpressionEvaluator(std::unique_ptr<IExpressionEvaluator> evaluator);

    /// Throws if no evaluator is installed.
    FP EvaluateExpressionToFP(std::string_view id, std::string_view expression,
                              std::string_view parameterSignature,
                              std::span<const TrovVariable> parameters) const;
    FP EvaluateExpressionToFP(std::string_view id, std::span<const std::string> lines,
                              std::string_view parameterSignature,
                              std::span<const TrovVariable> parameters) const;
};

}  // namespace simulation
