#pragma once

/// Math functions whose results are bit-identical on every device, unlike those of the C library.
namespace base::PortableMath {

float Pow(float base, float exponent);
float Log(float value);
float Log10(float value);

}  // namespace base::PortableMath
