#pragma once

/// Functions whose results are the same bits on every device, as those of the C library are not.
namespace base::PortableMath {

float Pow(float base, float exponent);
float Log(float value);
float Log10(float value);

}  // namespace base::PortableMath
