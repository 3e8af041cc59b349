#pragma once

/// Two numbers that the processor reckons with at once.
using VEXNumberPair [[gnu::vector_size(16)]] = double;
