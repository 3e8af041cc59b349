#pragma once

/// A colour of the system's own widgets as 0x00BBGGRR: 15 face, 16 shadow, 20 highlight of buttons; 0 for others.
inline unsigned VEXSystemColor(int index) {
  switch (index) {
  case 15:
    return 0xF0F0F0;
  case 16:
    return 0xA0A0A0;
  case 20:
    return 0xFFFFFF;
  default:
    return 0;
  }
}
