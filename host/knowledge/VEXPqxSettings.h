#pragma once

/// The user's choice of units and number display. Units may change while panels are open; nothing is announced.
class VEXPqxSettings {
public:
  static int SetCurrentUnit(const char* magnitude, const char* symbol); // 0 for an unknown symbol; "" = no unit
  static void SetDecimals(const char* magnitude, int decimals);
  static void SetShowTrailingZeros(int show);
  static void SetAvailable(const char* what, int available); // a magnitude or "FACTORY"
  static void Reset();
};
