#pragma once

#include <string>
#include <vector>

#include "VEXIPqxParm.h"

/// A unit as the tables hold it.
class VEXUnit : public VEXClass<VEXUnit, VEXIPqxUnit> {
public:
  VEXUnit(const char* symbol, double toBase, int decimals) : _symbol(symbol), _toBase(toBase), _decimals(decimals) {}
  VEXUnicodeString GetSymbol() override { return _symbol.c_str(); }
  double FromBase(double value) override { return value / _toBase; }
  double ToBase(double value) override { return value * _toBase; }
  int GetDecimals() const { return _decimals; } // so that 0.001 mm always shows

private:
  std::string _symbol;
  double _toBase;
  int _decimals;
};

/// A magnitude with its units, of which one is the user's. They live as long as the process.
class VEXMagnitude : public VEXClass<VEXMagnitude, VEXIPqxMagnitude> {
public:
  /// storedPerBase: how many of what documents hold make a base unit; decimals: those shown without a unit.
  VEXMagnitude(const char* name, double storedPerBase, int decimals, std::vector<VEXUnit*> units);
  static const std::vector<VEXMagnitude*>& All();
  static VEXMagnitude* Find(const char* name);

  const char* GetName() override { return _name; }
  VEXIPqxUnit_var GetCurrentUnit() override { return _current; }
  VEXPqx::Boolean ConvertToValue(const VEXUnicodeString&, double& base) override;

  VEXUnit* FindUnit(const std::string& symbol) const;
  void SetCurrentUnit(VEXUnit* unit) { _current = unit; }
  int GetDecimals() const;
  void SetDecimals(int decimals) { _decimals = decimals; } // -1: those of the unit
  double ToStored(double base) const { return base * _storedPerBase; }
  double FromStored(double stored) const { return stored / _storedPerBase; }
  bool IsAvailable() const { return _available; }
  void SetAvailable(bool available) { _available = available; }
  void Reset();

private:
  const char* _name;
  double _storedPerBase;
  int _plainDecimals;
  std::vector<VEXUnit*> _units;
  VEXUnit* _current;
  int _decimals = -1; // the user's choice
  bool _available = true;
};
