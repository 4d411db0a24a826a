#include "platform/core/net/ChannelStream.h"

#include <grpcpp/channel.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/impl/codegen/proto_utils.h>

#include "platform/core/Errors.h"

namespace platform {

using google::protobuf::MessageLite;

std::shared_ptr<MessageStream> ChannelStream::Start(std::shared_ptr<Channel> channel, Method method,
                                                    CallOptions options) {
    const auto stream = std::make_shared<ChannelStream>(*channel);
    stream->_opened = stream->Open(std::move(channel), method, std::move(options));
    return {stream.get(), [stream](MessageStream*) { stream->Dispose(); }};
}

base::Task<> ChannelStream::Open(std::shared_ptr<Channel> channel, Method method,
                                 CallOptions options) {
    const auto self = shared_from_this();
    const auto running = channel->Enter();
    const auto cancel = [weak = weak_from_this()] {
        if (const auto stream = weak.lock()) stream->Dispose();
    };
    _onCancelled = options.Token.Register(cancel);
    _onClosing = channel->Closing().Register(cancel);
    co_await channel->Prepare(method, std::move(options), _context).Inline();

    grpc::TemplatedGenericStub<MessageLite, grpc::ByteBuffer> stub(_connection);
    stub.PrepareBidiStreamingCall(&_context, method.FullName(), {}, this);
    const std::lock_guard lock(_lock);
    _self = self;
    _running = running;
    AddHold();  // permits operations from outside gRPC's callbacks until `Leave` is called
    StartCall();
    if (_left) RemoveHold();
}

base::Task<> ChannelStream::Send(CallInvoker::ConstMessage message) {
    const auto self = shared_from_this();
    co_await _opened.Inline();
    const Completion written;
    bool sent = false;
    {
        const std::lock_guard lock(_lock);
        if (_writing) throw base::InvalidOperationError("the stream takes one write at a time");
        if (!_left) {
            sent = true;
            _writing = written;
            _out = message;
            message ? StartWrite(_out.get()) : StartWritesDone();
        }
    }
    if (!sent || !co_await written.Task().Inline()) {
        throw RpcException(grpc::UNAVAILABLE, "the stream has ended");
    }
}

base::Task<bool> ChannelStream::Read(CallInvoker::MutableMessage message) {
    const auto self = shared_from_this();
    co_await _opened.Inline();
    const Completion read;
    bool reading = false;
    {
        const std::lock_guard lock(_lock);
        if (_reading) throw base::InvalidOperationError("the stream takes one read at a time");
        if (!_left) {
            reading = true;
            _reading = read;
            StartRead(&_in);
        }
    }
    if (reading && co_await read.Task().Inline()) {
        if (!Parse(_in, *message)) throw base::FormatError("malformed " + message->GetTypeName());
        co_return true;
    }
    co_await _ended.Task().Inline();
    co_return false;
}

void ChannelStream::Dispose() {
    _context.TryCancel();
    const std::lock_guard lock(_lock);
    Leave();
}

void ChannelStream::Leave() {
    if (std::exchange(_left, true)) return;
    if (_self) RemoveHold();
}

void ChannelStream::OnReadDone(bool ok) {
    if (!ok) {
        const std::lock_guard lock(_lock);
        Leave();
    }
    EndOperation(_reading, ok);
}

void ChannelStream::EndOperation(std::optional<Completion>& operation, bool ok) {
    std::optional<Completion> ended;
    {
        const std::lock_guard lock(_lock);
        ended.swap(operation);
    }
    ended->SetResult(ok);
}

void ChannelStream::OnDone(const grpc::Status& status) {
    const auto self = std::move(_self);
    const auto running = std::move(_running);
    _onCancelled.End();
    _onClosing.End();
    if (status.ok()) {
        _ended.SetResult();
    } else {
        _ended.SetError(std::make_exception_ptr(
            RpcException(status.error_code(), status.error_message(),
                         ToMetadata(_context.GetServerTrailingMetadata()))));
    }
}

}  // namespace platform
