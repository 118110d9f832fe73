// ScopedFlag.h: marks something as under way, however that ends.
#pragma once

/// What holds the flag must live as long, as that of a member function's task does.
class ScopedFlag
{
public:
    explicit ScopedFlag(bool& marked) : flag(marked) { flag = true; }
    ~ScopedFlag() { flag = false; }
    ScopedFlag(const ScopedFlag&) = delete;

private:
    bool& flag;
};
