#pragma once

#include <cstdint>
#include <memory>
#include <typeinfo>
#include <vector>

#include "VEXClass.h"
#include "VEXMathBox.h"

class VEXGeoFactory;
class VEXHDKJournalList;

/// What lives in the factory of a part. Whatever is made starts held; Remove ends the hold. An object leaves the
/// factory when it is neither held nor used by one that stays. Once out, it answers a null container and reads as
/// before; built upon again, it returns.
class VEXGeometry : public VEXClass<VEXGeometry, VEXBaseUnknown> {
public:
  static constexpr unsigned TypeCode = 0;
  ~VEXGeometry() override;

  VEXGeoFactory* GetContainer() const { return _inside ? GetHome() : nullptr; } // no reference added
  VEXGeoFactory* GetHome() const; // also after it has left; null when the factory is gone
  /// Rises whenever this object, or one that it stands on, is changed.
  virtual std::uint64_t GetChangeCount() const { return _changes; }
  virtual void GetBoundingBox(VEXMathBox&) const = 0; // may throw
  double GetModelSize() const;                        // of its part: what has no end of its own ends there
  int IsATypeOf(unsigned code) const; // the last digit of the code says how many of its eight digits must agree

  // Whoever stands on this object says so. Modes as in VEXGeoFactory::Remove.
  void AddUse();
  void RemoveUse(int mode = 0, VEXHDKJournalList* = nullptr);

  /// What the modeler keeps with this object, one of each type; at first as T is made.
  template <class T> T& Keep() const {
    std::shared_ptr<void>& place = PlaceOf(typeid(T));
    if (!place)
      place = std::make_shared<T>();
    return *static_cast<T*>(place.get());
  }
  /// Something derived from this object, likewise kept, and made anew when the object has changed.
  template <class T, class Make> const T& Derive(Make make) const {
    auto& derived = Keep<Derived<T>>();
    if (!derived.object || derived.at != GetChangeCount()) {
      derived.object = make();
      derived.at = GetChangeCount();
    }
    return *derived.object;
  }

protected:
  virtual unsigned GetTypeCode() const = 0;
  virtual void Enter() {}                             // says so to what it stands on
  virtual void Leave(int mode, VEXHDKJournalList*) {} // and takes it back
  /// Counts are stamps from one rising counter. An object has the highest of its own and those of what it stands on, so
  /// no change can be made up for by another, or by something old that takes the place of something new.
  void Change() { _changes = NextStamp(); }

private:
  friend class VEXGeoFactory;
  struct Home { // outlives the factory
    VEXGeoFactory* factory;
  };
  template <class T> struct Derived {
    std::shared_ptr<const T> object;
    std::uint64_t at = 0; // the change count
  };
  std::shared_ptr<void>& PlaceOf(const std::type_info&) const;
  static std::uint64_t NextStamp();
  void Join();
  void DepartIfUnused(int mode, VEXHDKJournalList*);

  std::shared_ptr<Home> _home;
  std::uint64_t _changes = 1; // made, never changed
  int _uses = 0;
  bool _held = false, _inside = false;
  mutable std::vector<std::pair<const std::type_info*, std::shared_ptr<void>>> _kept;
};

using VEXGeometry_var = VEXVar<VEXGeometry>;
using VEXListPtrVEXGeometry = VEXListPtr<VEXGeometry>;
