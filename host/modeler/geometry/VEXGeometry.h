#pragma once

#include <memory>

#include "VEXClass.h"
#include "VEXMathBox.h"

class VEXGeoFactory;
class VEXHDKJournalList;

/// What lives in the factory of a part. Whatever is made starts held; Remove ends the hold. An object leaves the factory
/// when it is neither held nor used by one that stays. Once out, it answers a null container and reads as before; built
/// upon again, it returns.
class VEXGeometry : public VEXClass<VEXGeometry, VEXBaseUnknown> {
public:
  static constexpr unsigned TypeCode = 0;
  ~VEXGeometry() override;

  VEXGeoFactory* GetContainer() const { return _inside ? GetHome() : nullptr; } // no reference added
  VEXGeoFactory* GetHome() const;                    // also after it has left; null when the factory is gone
  virtual unsigned GetChangeCount() const { return _changes; } // includes that of what it stands on
  virtual void GetBoundingBox(VEXMathBox&) const = 0; // may throw
  int IsATypeOf(unsigned code) const; // the last digit of the code says how many of its eight digits must agree

  // Whoever stands on this object says so. Modes as in VEXGeoFactory::Remove.
  void AddUse();
  void RemoveUse(int mode = 0, VEXHDKJournalList* = nullptr);

  /// Something derived from this object, for the modeler: made anew when the object has changed.
  template <class T, class Make> const T& Derive(Make make) const {
    if (!_derived || _derivedAt != GetChangeCount()) {
      _derived = std::shared_ptr<const void>(make());
      _derivedAt = GetChangeCount();
    }
    return *static_cast<const T*>(_derived.get());
  }

protected:
  virtual unsigned GetTypeCode() const = 0;
  virtual void Enter() {}                         // says so to what it stands on
  virtual void Leave(int mode, VEXHDKJournalList*) {} // and takes it back
  void Change() { ++_changes; }

private:
  friend class VEXGeoFactory;
  struct Home { // outlives the factory
    VEXGeoFactory* factory;
  };
  void Join();
  void DepartIfUnused(int mode, VEXHDKJournalList*);

  std::shared_ptr<Home> _home;
  unsigned _changes = 1;
  int _uses = 0;
  bool _held = false, _inside = false;
  mutable std::shared_ptr<const void> _derived;
  mutable unsigned _derivedAt = 0;
};

using VEXGeometry_var = VEXVar<VEXGeometry>;
using VEXListPtrVEXGeometry = VEXListPtr<VEXGeometry>;
