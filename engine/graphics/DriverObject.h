// DriverObject.h: what the graphics driver holds for the program.
#pragma once

/// A texture, buffer or program in the driver, known by its number there. It ends with this one. When the window closes the driver
/// forgets everything, and the number reads as 0.
class DriverObject
{
public:
    using Delete = void (*)(unsigned number);

    /// Made and deleted by a pair of the driver's functions: Make<&glGenTextures, &glDeleteTextures>().
    template<auto* generate, auto* remove>
    static DriverObject Make()
    {
        unsigned number = 0;
        (*generate)(1, &number);
        return {number, [](unsigned made) { (*remove)(1, &made); }};
    }

    DriverObject() = default;
    DriverObject(unsigned number, Delete remove);
    DriverObject(DriverObject&& other) noexcept;
    DriverObject& operator=(DriverObject&& other) noexcept;
    ~DriverObject();

    unsigned Get() const;
    explicit operator bool() const { return Get() != 0; }

private:
    unsigned number = 0;
    int session = 0; ///< that of the window for which it was made
    Delete remove = nullptr;
};
