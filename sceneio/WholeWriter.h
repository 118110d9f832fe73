// WholeWriter.h: writes everything in a value, to compare two of one type.
#pragma once

#include <cmath>

#include "engine/JsonWriter.h"
#include "engine/NumberText.h"
#include "engine/Object.h"

class WholeWriter : public JsonWriter
{
public:
    WholeWriter() : JsonWriter({}) {}

    static std::string ToText(const reflect::Type& type, const void* value)
    {
        WholeWriter writer;
        writer.Write(type, value);
        return std::move(writer.text);
    }

protected:
    bool CanWrite(const reflect::Type& type) const override
    {
        // Fields of these two kinds are passed over by SceneWriter too, which inherits this.
        return type.kind != reflect::Kind::Callback && type.kind != reflect::Kind::Other;
    }
    void WriteReference(const reflect::Type& type, const void* reference) override
    {
        // The instance id makes two references equal only if they lead to the same object; null is
        // 0.
        const Object* object = type.elements->getObject(reference);
        text += std::to_string(object ? object->GetInstanceId() : 0);
    }
    void WriteReal(float value) override { WriteFinite(value); }
    void WriteReal(double value) override { WriteFinite(value); }

private:
    template<class Real>
    void WriteFinite(Real value)
    {
        // JSON has no numbers for infinity and NaN, so these become strings.
        std::isfinite(value) ? JsonWriter::WriteReal(value) : WriteText(::ToText(value));
    }
};
