#pragma once

constexpr unsigned long VEXDlgShow = 2, VEXDlgHide = 4;    // visibility
constexpr unsigned long VEXDlgEnable = 8, VEXDlgDisable = 16; // sensitivity
