// Nodes that read the device.
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "graph/runtime/Wrapper.h"
#include "ui/framework/input/InputManager.h"

namespace Zub
{

namespace
{

// Reads the screen anew each time it is processed. The outputs keep those values until the next
// time.
class DeviceScreen final : public GraphNode
{
    void Process() override
    {
        width = Screen::width;
        height = Screen::height;
        orientation = InputManager::Orientation();
    }

    Output<std::int32_t> width{"SW", "Width", "Screen Width"};
    Output<std::int32_t> height{"SH", "Height", "Screen Height"};
    Output<ScreenOrientation> orientation{"SO", "Orientation", "Screen Orientation"};
};

class DeviceAccelerometer final : public GraphNode
{
    void Process() override
    {
        // The vector goes into its output first and the three parts are read back from there, so
        // all four outputs belong to one reading of the sensor.
        acceleration = *::Input::acceleration;
        x = acceleration.Get().x;
        y = acceleration.Get().y;
        z = acceleration.Get().z;
    }

    Output<float> x{"AX", "x", "Accelerometer X"};
    Output<float> y{"AY", "y", "Accelerometer Y"};
    Output<float> z{"AZ", "z", "Accelerometer Z"};
    Output<Vector3> acceleration{"AV", "Acceleration", "Accelerometer Value"};
};

// Makes a function without parameters for each member of the gyroscope, because Of takes its
// function as a template argument. ReadGyroscope<&Gyroscope::enabled>, for example, returns a copy
// of that one member, and the type of the result follows from the member.
template<auto part>
auto ReadGyroscope()
{
    // The leading :: is needed, as plain Input would find the connector template of this
    // namespace.
    return (*::Input::gyroscope).*part;
}

// Copies the touches into a vector that belongs to the caller. Begin and end come from two
// separate calls, so both calls have to refer to the same sequence.
std::vector<Touch> GetTouches()
{
    return {::Input::GetTouches().begin(), ::Input::GetTouches().end()};
}
std::int32_t GetTouchCount()
{
    return static_cast<std::int32_t>(::Input::GetTouches().size());
}

// The gyroscope and the touches need no node class: a list of functions without parameters is
// enough for SplitObject, so another member of the gyroscope takes just one more line.
const NodeType nodes[] = {
    Node<DeviceScreen>("GraphNodeDeviceScreen", "Device/Screen"),
    Node<DeviceAccelerometer>("GraphNodeDeviceAccelerometer", "Device/Accelerometer"),
    SplitObject<Gyroscope>(
        "GraphNodeDeviceGyroscope", "Device/Gyroscope",
        {Of<ReadGyroscope<&Gyroscope::attitude>>("GAT", "Attitude", "Gyroscope Attitude"),
         Of<ReadGyroscope<&Gyroscope::enabled>>("GEN", "Enabled", "Is Gyroscope Enabled"),
         Of<ReadGyroscope<&Gyroscope::gravity>>("GGV", "Gravity", "Gyroscope Acceleration Vector"),
         Of<ReadGyroscope<&Gyroscope::rotationRate>>("GRR", "Rotation Rate", "Gyroscope Rotation Rate"),
         Of<ReadGyroscope<&Gyroscope::rotationRateUnbiased>>("GRU", "Rotation Rate Unbiased", "Gyroscope Rotation Rate Unbiased"),
         Of<ReadGyroscope<&Gyroscope::updateInterval>>("GUI", "Update Interval", "Gyroscope Update Interval"),
         Of<ReadGyroscope<&Gyroscope::userAcceleration>>("GUA", "Update Acceleration", "Gyroscope User Acceleration")}),
    SplitObject<Array<Touch>>(
        "GraphNodeDeviceTouches", "Device/Touches",
        {Of<GetTouches>("TOU", "Touches", "Array of Touches"), Of<GetTouchCount>("TCO", "Touch Count", "Number of Active Touches")}),
};

} // namespace

} // namespace Zub
