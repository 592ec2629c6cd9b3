#pragma once

// What opens must close: runs a function at the end of the scope, whichever way leaves it.
//
//     SetDelayRelCheck(true);
//     const ScopeExit release([&] { SetDelayRelCheck(false); });

#include <utility>

template <class Function>
class ScopeExit {
public:
    explicit ScopeExit(Function function) : m_function(std::move(function)) {}
    ScopeExit(const ScopeExit&) = delete;
    ScopeExit& operator=(const ScopeExit&) = delete;
    ~ScopeExit() { m_function(); }

private:
    Function m_function;
};

// Counts one more until the end of the scope: for what holds across a wait, where others may begin and end
// meanwhile in any order.
class ScopedCount {
public:
    explicit ScopedCount(int& count) : m_count(count) { ++m_count; }
    ScopedCount(const ScopedCount&) = delete;
    ScopedCount& operator=(const ScopedCount&) = delete;
    ~ScopedCount() { --m_count; }

private:
    int& m_count;
};

// Gives a variable another value until the end of the scope. Not across a wait.
template <class Value>
class ScopedValue {
public:
    ScopedValue(Value& variable, Value value)
        : m_variable(variable), m_before(std::exchange(variable, value)) {}
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;
    ~ScopedValue() { m_variable = m_before; }

private:
    Value& m_variable;
    Value m_before;
};
