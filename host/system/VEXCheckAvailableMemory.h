#pragma once

/// How much of the machine's memory is in use, 0 to 100. The mode is accepted.
void VEXCheckAvailableMemory(int mode, float& percent);
