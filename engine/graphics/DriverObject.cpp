/*
 * Ties a driver's number to the window session in which it was made, and deletes it at the end.
 */
#include "engine/graphics/DriverObject.h"

#include "engine/graphics/Window.h"

DriverObject::DriverObject(unsigned number, Delete remove) : number(number), session(Window::GetSession()), remove(remove) {}

DriverObject::DriverObject(DriverObject&& other) noexcept
    : number(std::exchange(other.number, 0)), session(other.session), remove(other.remove)
{
}

DriverObject& DriverObject::operator=(DriverObject&& other) noexcept
{
    std::swap(number, other.number);
    std::swap(session, other.session);
    std::swap(remove, other.remove);
    return *this;
}

DriverObject::~DriverObject()
{
    // In a later session the driver may have given the same number to something else, so a stale
    // one isn't deleted.
    if (Get() != 0)
        remove(number);
}

unsigned DriverObject::Get() const
{
    return session == Window::GetSession() ? number : 0;
}
