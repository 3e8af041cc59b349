/*
 * Composes the assertion's text and keeps its source location beside it.
 */
#include "VEXFatalError.h"

#include <string>

VEXFatalError::VEXFatalError(const char* expression, const std::source_location& place)
    : std::logic_error(std::string("AssertionFailed:") + expression), _place(place) {}
