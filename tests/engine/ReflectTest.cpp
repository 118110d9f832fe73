#include "engine/Reflect.h"

TEST(ReflectTest, ValuesKeepTheirType)
{
    const reflect::Value value(std::string("a"));
    EXPECT_EQ(value.As<std::string>(), "a");
    EXPECT_THROW(value.As<int>(), std::invalid_argument);
}
