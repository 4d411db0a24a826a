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

/// The platform client. It owns the configuration, the connection to the server and one manager of
/// each configured class. Create, update and shut it down on the main thread. Managers may be
/// looked up from any thread, except while the root is being created or shut down.
class Root : public IExceptionHandler, public std::enable_shared_from_this<Root> {
public:
    /// Creates all managers, then initializes them, both in the configured order. Throws the first
    /// error.
    static std::shared_ptr<Root> Create(platform::Config config);
    ~Root();

    platform::Config& Config() { return _config; }
    platform::LoggerFactory& LoggerFactory() const { return *_config.LoggerFactory; }
    /// Null after the shutdown.
    const std::shared_ptr<platform::CallInvoker>& CallInvoker() const { return _callInvoker; }

    /// Returns all managers that are a T (a class or an interface), in the order of their creation.
    template <class T>
    std::vector<T*> GetManagersOfType() {
        std::vector<T*> managers;
        for (void* manager : Lookup(Cast<T>)) managers.push_back(static_cast<T*>(manager));
        return managers;
    }

    /// Returns the first manager that is a T, or null.
    template <class T>
    T* GetManagerOfType() {
        const std::vector<void*>& managers = Lookup(Cast<T>);
        return managers.empty() ? nullptr : static_cast<T*>(managers.front());
    }

    /// Returns the first manager that is a T. Throws if there is none.
    template <class T>
    T& MustGetManagerOfType() {
        T* const manager = GetManagerOfType<T>();
        if (!manager) ThrowMissing(typeid(T));
        return *manager;
    }

    /// Registers a converter for one type of error details; call it from a manager's `Init`.
    /// `converter` takes `(const Status&, const T&)` and returns a subclass of `CustomException`.
    /// If several converters are registered for a message type, the first one is used.
    template <class T, class Converter>
    void RegisterException(Converter converter) {
        AddConverter(*T::descriptor(), [converter = std::move(converter)](const Status& status,
                                                                          const Any& details) {
            auto error = converter(status, zek::assets::proto2any::common::Unpack<T>(details));
            static_assert(std::is_base_of_v<CustomException, decltype(error)>);
            return std::make_exception_ptr(std::move(error));
        });
    }

    /// Updates the managers that implement `IUpdateable`; call it once per frame. If one throws,
    /// the rest are skipped.
    void Update();
    /// Calls `Update` 30 times per second until the shutdown, for programs without a frame loop.
    void StartUpdateTask();

    /// True if no unary call is in flight.
    bool IsIdle() const;

    /// Shuts all managers down concurrently, then cancels the calls in flight. Afterwards managers
    /// can't be looked up anymore, but existing references stay valid until the root is destroyed.
    base::Task<> Shutdown();
    /// Cancelled by `Shutdown`. Code that keeps the root alive must pass this token to operations
    /// that might never end by themselves.
    base::CancellationToken Closing() const { return _closing.Token(); }

    /// Returns the error that the server described in the call's details, a `MultiErrorException`
    /// if there are several, or `rpcException` itself if there are none.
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
    /// Returns all managers that `cast` accepts, as the pointers that it returns. The result for
    /// each `cast` is cached.
    const std::vector<void*>& Lookup(CastTo cast);
    [[noreturn]] static void ThrowMissing(const std::type_info& type);
    static base::Task<> KeepUpdating(std::weak_ptr<Root> weak, base::CancellationToken token);

    void AddConverter(const google::protobuf::Descriptor& type, Converter converter);
    std::exception_ptr ConvertDetail(const Status& status, const Any& details);
    /// Returns the first converter registered for the details' type, or null.
    Converter FindConverter(const Any& details);

    platform::Config _config;
    const std::shared_ptr<platform::Logger> _logger;
    std::shared_ptr<platform::CallInvoker> _callInvoker;

    std::vector<std::shared_ptr<Manager>> _managers;
    std::vector<std::shared_ptr<IUpdateable>> _updateables;
    std::vector<std::shared_ptr<IIncomingCallInterceptor>> _incoming;
    std::vector<std::shared_ptr<IOutgoingCallInterceptor>> _outgoing;

    std::shared_mutex _lock;  ///< guards the next three members
    bool _isShut = false;
    std::unordered_map<CastTo, std::vector<void*>> _managersByType;
    std::vector<std::pair<const google::protobuf::Descriptor*, Converter>> _customExceptions;

    std::shared_ptr<ChannelWithInterceptor> _channel;
    base::CancellationSource _closing;
};

}  // namespace platform
