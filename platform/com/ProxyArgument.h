#pragma once

#include <concepts>
#include <utility>
#include <vector>

#include "platform/com/ComPtr.h"
#include "platform/com/MarshalledInterface.h"
#include "platform/com/Variant.h"

// How the arguments of a call cross to the object's thread and its results come back. An Argument is made on
// the calling thread; its Received is made, read and destroyed on the object's thread, where Answer keeps a
// result; Finish hands that to the caller. Answer and Finish are for calls that succeed.
//
// Most arguments are the same on both threads, since the caller's memory stays where it is until the call is
// over. Interface pointers are not.
namespace com {

template <class T>
concept ComInterface = std::derived_from<T, IUnknown>;

template <class Parameter>
struct Argument {
    Parameter value;

    struct Received {
        Argument& sent;
        Parameter Get() { return sent.value; }
        void Answer() {}
    };
    void Finish() {}
};

template <ComInterface Interface>
struct Argument<Interface*> {
    explicit Argument(Interface* pointer) : marshalled(pointer, Interface::iid) {}

    struct Received {
        explicit Received(Argument& sent) : pointer(sent.marshalled.template Open<Interface>()) {}
        Interface* Get() { return pointer; }
        void Answer() {}

        _com_ptr_t<Interface> pointer;
    };
    void Finish() {}

    MarshalledInterface marshalled;
};

// A result; what the caller's variable held before is not sent.
template <ComInterface Interface>
struct Argument<Interface**> {
    explicit Argument(Interface** variable) : target(variable) {
        if (target) *target = nullptr;
    }

    struct Received {
        explicit Received(Argument& argument) : sent(argument) {}
        Interface** Get() { return sent.target ? &pointer : nullptr; }
        void Answer() { sent.marshalled = MarshalledInterface(pointer, Interface::iid); }

        Argument& sent;
        _com_ptr_t<Interface> pointer;
    };
    void Finish() {
        if (target) *target = marshalled.Open<Interface>().Detach();
    }

    Interface** target;
    MarshalledInterface marshalled;
};

// A VARIANT on its way.
class MarshalledVariant {
public:
    MarshalledVariant() = default;
    explicit MarshalledVariant(const VARIANT& value);
    _variant_t Open() const;

private:
    _variant_t value_;  // of an object only its type
    MarshalledInterface object_;
};

template <>
struct Argument<VARIANT> {
    explicit Argument(const VARIANT& value) : marshalled(value) {}

    struct Received {
        explicit Received(Argument& sent) : value(sent.marshalled.Open()) {}
        VARIANT Get() { return value; }
        void Answer() {}

        _variant_t value;
    };
    void Finish() {}

    MarshalledVariant marshalled;
};

// A result, as an interface pointer is.
template <>
struct Argument<VARIANT*> {
    explicit Argument(VARIANT* variable) : target(variable) {
        if (target) *target = VARIANT();
    }

    struct Received {
        explicit Received(Argument& argument) : sent(argument) {}
        VARIANT* Get() { return sent.target ? &value : nullptr; }
        void Answer() { sent.marshalled = MarshalledVariant(value); }

        Argument& sent;
        _variant_t value;
    };
    void Finish() {
        if (target) *target = marshalled.Open().Detach();
    }

    VARIANT* target;
    MarshalledVariant marshalled;
};

template <>
struct Argument<DISPPARAMS*> {
    explicit Argument(DISPPARAMS* parameters);

    struct Received {
        explicit Received(Argument& sent);
        DISPPARAMS* Get() { return &parameters; }
        void Answer() {}

        std::vector<_variant_t> values;
        DISPPARAMS parameters;
    };
    void Finish() {}

    DISPPARAMS sent;
    std::vector<MarshalledVariant> values;
};

}  // namespace com
