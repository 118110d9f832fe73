// Callback.h: callbacks that somebody keeps, and lists of them.
#pragma once

#include <memory>
#include <vector>

template<class Signature>
class Callback;

/// A receiver and an operation, made with Bind. Two callbacks are equal when both are the same. It keeps the receiver's memory, so
/// that calling one whose receiver was destroyed is safe; references that the receiver holds then read as null.
template<class Result, class... Arguments>
class Callback<Result(Arguments...)>;

/// An ordered list of callbacks. A running call goes through the list as it was when the call began.
template<class Signature>
class Event;

// Bind<&Door::Open>(this)                                    an operation of an object
// Bind(this, [stage](Door& self, bool failed) { ... })       the same with data; never a lambda that captures this
// Bind(&Function)                                            a function that belongs to nobody
