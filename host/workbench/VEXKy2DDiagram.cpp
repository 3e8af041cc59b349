#include "VEXKy2DDiagram.h"
