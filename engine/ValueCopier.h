// ValueCopier.h: copies the fields of objects so that a copy shares nothing with its original that either may change.
#pragma once

#include "engine/Object.h"

/// How to copy the fields of one class. Callbacks are left out, and so is what is neither saved nor copied.
struct reflect::CopyPlan {
    static const CopyPlan& Of(const Type& type);

    /// From one object of the type to a new one. It still refers to what the original refers to.
    void CopyFields(const void* from, void* to) const;

    struct Range {
        std::uint32_t offset;
        std::uint32_t size;
    };

    std::vector<Range> bytes;
    std::vector<const Field*> values; ///< that need their own assignment
    /// To be separated from the original afterwards: the offsets of references to objects of the world, and fields that hold more.
    std::vector<std::uint32_t> references;
    std::vector<const Field*> holders;
    bool isComplete = true; ///< nothing is left out
};

/// One act of copying. After CopyFields, it separates the copies from their originals: what a std::shared_ptr leads to is copied, once,
/// however many lead there. A std::shared_ptr<const T> may be shared, as nobody changes what it leads to.
class ValueCopier
{
public:
    void SeparateFields(const reflect::CopyPlan& plan, void* object);
    void Separate(const reflect::Type& type, void* value);

protected:
    ValueCopier() = default;
    ~ValueCopier() = default;

private:
    /// Makes a Ref lead to the copy of its object, if there is one.
    virtual void Redirect(detail::RawRef& reference) const = 0;

    void SeparateKeys(const reflect::Type& container, void* value);
    std::shared_ptr<void> CopyOf(const reflect::Pointee& original);

    std::unordered_map<const void*, std::shared_ptr<void>> copies; ///< by their originals
};
