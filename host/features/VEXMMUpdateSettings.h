#pragma once

/// Whether features follow at once when what they stand on changes.
class VEXMMUpdateSettings {
public:
  static VEXMMUpdateSettings* GetUpdateSettings();
  int GetAutomaticUpdate() const { return _automatic; }
  void SetAutomaticUpdate(int on) { _automatic = on; }
  static bool IsAutomatic() { return GetUpdateSettings()->GetAutomaticUpdate(); }

private:
  int _automatic = 1;
};
