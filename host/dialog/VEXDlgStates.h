#pragma once

constexpr unsigned long VEXDlgShow = 2, VEXDlgHide = 4;                 // visibility
constexpr unsigned long VEXDlgEnable = 8, VEXDlgDisable = 16;           // sensitivity
constexpr unsigned long VEXDlgCheck = 0x40000, VEXDlgUncheck = 0x80000; // check and radio buttons and items
