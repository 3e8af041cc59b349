#pragma once

#include <mutex>

using VEXMutex = std::mutex;
