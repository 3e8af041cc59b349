#pragma once

#include <functional>
#include <vector>

#include "VEXBody.h"
#include "VEXMathDirection.h"
#include "VEXTemporary.h"
#include "VEXTopData.h"

/// A cutting element that grew in vain took no part: what is reported meanwhile counts only if it met the body.
class VEXKyCuttingTrial {
public:
  explicit VEXKyCuttingTrial(VEXTopData& context) : _context(context), _outer(context) {
    context = VEXTopData(_outer.GetSoftwareConfiguration(), &_journal);
  }
  VEXKyCuttingTrial(const VEXKyCuttingTrial&) = delete;
  VEXKyCuttingTrial& operator=(const VEXKyCuttingTrial&) = delete;
  ~VEXKyCuttingTrial() {
    _context = _outer;
    if (_hasMet)
      _outer.GetJournal()->Copy(&_journal);
  }
  VEXBody* End(VEXBody* met) {
    _hasMet = met != nullptr;
    return met;
  }

private:
  VEXTopData &_context, _outer;
  VEXHDKJournalList _journal;
  bool _hasMet = false;
};

/// Makes wires longer: those that miss each other until they meet, those on a surface or above it as far as its border.
class VEXKyWireExtension {
  using Temporary = VEXTemporary<VEXBody>;

public:
  struct Settings {
    int mode;                                                                 // of extrapolation
    const VEXMathDirection* direction;                                        // to the surface, null along its normal
    std::function<VEXBody*(const VEXBody* body, const VEXBody* cutting)> cut; // null when they miss each other
    std::function<void()> noteFailure;
  };
  struct Wire {
    VEXBody* body;
    int side; // which ends may grow: -1 start, 1 end, 2 both, 0 whichever is nearer
  };
  struct Growth {   // of a wire that missed its cuts
    Temporary body; // with the longer wire
    int domain = 0;
    bool ends[2] = {}; // start, end
  };
  VEXKyWireExtension(VEXGeoFactory* factory, VEXTopData& context, Settings settings)
      : _factory(factory), _context(context), _settings(std::move(settings)) {}

  VEXBody* MakeMeet(const Wire&, const Wire& cutting, Growth&);
  bool CutAtOldEnds(const VEXBody*, const Growth&, VEXBody* cut);
  VEXBody* LengthenOnSurface(const VEXBody* wires, VEXBody* surface, bool mayLieOff);

private:
  struct WireEnd {
    int domain;
    bool atEnd; // of the wire, else at its start
  };
  Temporary Hold(VEXBody* body) { return Temporary(body, 1, _context.GetJournal()); }
  Temporary NewBody() { return Hold(_factory->CreateBody()); }
  Temporary Isolate(VEXDomain*);

  double DistanceTo(VEXBody*, VEXVertex*);
  std::vector<WireEnd> FindNearestEnds(const VEXBody* wires, VEXBody* other);
  bool Meets(const VEXBody*, const VEXBody* cutting);
  bool LiesOn(VEXBody* wire, VEXBody* surface);
  double MeasureWayToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, const VEXVertex* foot);

  template <class Limit> VEXBody* Extrapolate(VEXBody* wire, VEXBody* surface, VEXVertex* end, const Limit&);
  VEXBody* Lengthen(VEXBody* wire, VEXVertex* end, double length);
  VEXBody* LengthenFar(const VEXBody* wires, WireEnd);
  VEXBody* LengthenCutting(const VEXBody* cutting, int side, VEXBody* target);
  VEXBody* LengthenToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, bool mayLieOff);
  VEXBody* GoOnAlong(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end);
  VEXBody* GoOnAbove(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end);

  VEXGeoFactory* _factory;
  VEXTopData& _context; // of the body that is being broken
  Settings _settings;
};
