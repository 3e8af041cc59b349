#include <gtest/gtest.h>

#include "../modeler/topology/Bodies.h"
