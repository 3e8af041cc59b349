/*
 * Works out the share of memory in use from the kernel's table, and gives 0 if no total can be
 * read there.
 */
#include "VEXCheckAvailableMemory.h"

#include <fstream>
#include <string>

void VEXCheckAvailableMemory(int, float& percent) {
  std::ifstream about("/proc/meminfo"); // lines such as "MemTotal: 16314456 kB"
  double total = 0, available = 0, value = 0;
  for (std::string name, unit; about >> name >> value && std::getline(about, unit);) {
    if (name == "MemTotal:")
      total = value;
    if (name == "MemAvailable:")
      available = value;
  }
  // With 16000 in total and 4000 available this gives 75.
  percent = total > 0 ? static_cast<float>(100 * (1 - available / total)) : 0;
}
