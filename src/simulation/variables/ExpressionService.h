#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// Works out expressions that content is written with. The game brings none; whoever runs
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

    /// The one that the simulation's settings name; null if they name none.
    static const ExpressionService* Get(const Frame& f);
    /// For all simulations, before they start.
    static void SetExpressionEvaluator(std::unique_ptr<IExpressionEvaluator> evaluator);

    /// An error without an evaluator.
    FP EvaluateExpressionToFP(std::string_view id, std::string_view expression,
                              std::string_view parameterSignature,
                              std::span<const TrovVariable> parameters) const;
    FP EvaluateExpressionToFP(std::string_view id, std::span<const std::string> lines,
                              std::string_view parameterSignature,
                              std::span<const TrovVariable> parameters) const;
};

}  // namespace simulation
