#pragma once

// Apartments, and interface pointers that cross from one to another.
//
// CoInitialize makes a thread an apartment. Its objects are called on that thread only; another apartment
// holds a proxy, and a call through it runs on the owner's thread while the caller waits. Calls arrive in
// order. The waiting caller serves calls that come in, and nothing else: its messages and timers stay queued.
//
// A proxy carries the methods that a description lists, by their position in the interface:
//
//     MARSHAL_INTERFACE(IFoo, &IFoo::GetState, &IFoo::Notify);
//     MARSHAL_INTERFACE(IContainer);  // only asked for other interfaces
//
// Write it once, at file scope in a source file that every library using the interface links whole. Other
// methods answer E_NOTIMPL and leave a line in the debug output, as does an interface without description
// (E_NOINTERFACE). IUnknown and IDispatch need none. Declare no such interface in an unnamed namespace: the
// compiler would take the classes it sees for the only ones and call them directly.
//
// A marshalled method returns HRESULT. Its arguments may be
//   - numbers, BSTR, VARIANT by value: read in place, the caller keeps them
//   - pointers to these: in and out, so a VARIANT passed by pointer must be initialised
//   - an interface pointer: the callee gets one that works on its thread, and adds a reference to keep it
//   - a pointer to one: out only, the caller gets a reference
// Interface pointers inside a VARIANT, nested arrays included, are exchanged in the same way.
//
// A call answers RPC_E_DISCONNECTED when the owner's apartment has ended, also while it is waiting. An
// exception that leaves a method ends there and becomes its result.

#include "platform/com/marshal_call.h"
#include "platform/com/stream.h"

// Counted: each successful CoInitialize needs its CoUninitialize. S_FALSE when the thread was one already.
PLATFORM_API HRESULT CoInitialize(void* reserved);
// The last one ends the apartment: calls that wait for it fail, references held by others are released.
PLATFORM_API void CoUninitialize();

// Carries a pointer to another thread. The stream may be passed there as it is, and is used up by
// CoGetInterfaceAndReleaseStream, whatever that answers. Releasing it unused gives the reference back.
PLATFORM_API HRESULT CoMarshalInterThreadInterfaceInStream(REFIID iid, IUnknown* object, IStream** out);
PLATFORM_API HRESULT CoGetInterfaceAndReleaseStream(IStream* stream, REFIID iid, void** out);

// The thread whose call runs on this one, the innermost of several; E_FAIL outside such calls. That thread
// goes on only when the call has returned, so waiting for it here is in vain.
PLATFORM_API HRESULT CoGetCallerTID(DWORD* threadId);
// Whether it is one of them.
PLATFORM_API bool IsCalledBy(DWORD threadId);

#define MARSHAL_INTERFACE(Interface, ...)                                                        \
    static const marshal::Description<Interface __VA_OPT__(, ) __VA_ARGS__> marshal##Interface { \
#Interface                                                                               \
    }
