#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <shared_mutex>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "platform/assets/Any.h"
#include "platform/core/Config.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/core/net/CallInvoker.h"
#include "platform/core/net/Interceptors.h"
#include "zek/assets/proto2any/common/any.fwd.h"
#include "zek/services/framework/common/richerror.fwd.h"

namespace platform {

class ChannelWithInterceptor;

/// The client of the platform: owns its configuration, the way to the server and one manager of
/// each configured class. It is made, updated and shut down on the main thread; managers may be
/// looked up from any thread, but not while it is being made or shut down.
class Root : public IExceptionHandler, public std::enable_shared_from_this<Root> {
public:
    /// Makes all managers, then initialises them, in the configured order. Fails with the first
    /// error.
    static std::shared_ptr<Root> Create(platform::Config config);
    ~Root();

    platform::Config& Config() { return _config; }
    platform::LoggerFactory& LoggerFactory() const { return *_config.LoggerFactory; }
    /// None after the shutdown.
    const std::shared_ptr<platform::CallInvoker>& CallInvoker() const { return _callInvoker; }

    /// Every manager that is a T, a class or an interface, in the order in which they were made.
    template <class T>
    std::vector<T*> GetManagersOfType() {
        std::vector<T*> managers;
        for (void* manager : Lookup(Cast<T>)) managers.push_back(static_cast<T*>(manager));
        return managers;
    }

    /// The first of them, or none.
    template <class T>
    T* GetManagerOfType() {
        const std::vector<void*>& managers = Lookup(Cast<T>);
        return managers.empty() ? nullptr : static_cast<T*>(managers.front());
    }

    /// The first of them; throws when there is none.
    template <class T>
    T& MustGetManagerOfType() {
        T* const manager = GetManagerOfType<T>();
        if (!manager) ThrowMissing(typeid(T));
        return *manager;
    }

    /// Teaches the root one class of error details, from a manager's `Init`. `converter` makes a
    /// `CustomException` of some class out of `(const Status&, const T&)`; the first one registered
    /// for a message counts.
    template <class T, class Converter>
    void RegisterException(Converter converter) {
        AddConverter(*T::descriptor(), [converter = std::move(converter)](const Status& status,
                                                                          const Any& details) {
            auto error = converter(status, zek::assets::proto2any::common::Unpack<T>(details));
            static_assert(std::is_base_of_v<CustomException, decltype(error)>);
            return std::make_exception_ptr(std::move(error));
        });
    }

    /// Once a frame: updates the managers that want it. An error ends the pass.
    void Update();
    /// For programs without frames: updates 30 times a second, until the shutdown.
    void StartUpdateTask();

    /// Whether no unary call is in flight.
    bool IsIdle() const;

    /// Shuts all managers together, then cancels the calls under way. Afterwards no manager is
    /// found; they live on for whoever still uses them, until the root's own end.
    base::Task<> Shutdown();
    /// Cancelled by `Shutdown`. Whoever holds the root gives it to what may never end by itself.
    base::CancellationToken Closing() const { return _closing.Token(); }

    /// What the server said in the call's details: one error, several as one, or the call's own
    /// error where it said nothing.
    std::exception_ptr ConvertException(const std::exception_ptr& rpcException) override;

private:
    using Status = zek::services::framework::common::Status;
    using Any = zek::assets::proto2any::common::Any;
    using Converter = std::function<std::exception_ptr(const Status&, const Any&)>;
    using CastTo = void* (*)(Manager&);

    template <class T>
    static void* Cast(Manager& manager) {
        return dynamic_cast<T*>(&manager);
    }

    explicit Root(platform::Config config);
    void Add(std::shared_ptr<Manager> manager);
    /// The managers that `cast` accepts, as it returns them; each function is asked only once.
    const std::vector<void*>& Lookup(CastTo cast);
    [[noreturn]] static void ThrowMissing(const std::type_info& type);
    static base::Task<> KeepUpdating(std::weak_ptr<Root> weak, base::CancellationToken token);

    void AddConverter(const google::protobuf::Descriptor& type, Converter converter);
    std::exception_ptr ConvertDetail(const Status& status, const Any& details);
    /// The first one registered for the details' type, or none.
    Converter FindConverter(const Any& details);

    platform::Config _config;
    const std::shared_ptr<platform::Logger> _logger;
    std::shared_ptr<platform::CallInvoker> _callInvoker;

    std::vector<std::shared_ptr<Manager>> _managers;
    std::vector<std::shared_ptr<IUpdateable>> _updateables;
    std::vector<std::shared_ptr<IIncomingCallInterceptor>> _incoming;
    std::vector<std::shared_ptr<IOutgoingCallInterceptor>> _outgoing;

    std::shared_mutex _lock;  ///< of these three
    bool _isShut = false;
    std::unordered_map<CastTo, std::vector<void*>> _managersByType;
    std::vector<std::pair<const google::protobuf::Descriptor*, Converter>> _customExceptions;

    std::shared_ptr<ChannelWithInterceptor> _channel;
    base::CancellationSource _closing;
};

}  // namespace platform
