#pragma once

#include <memory>
#include <vector>

#include "VEXPCurve.h"
#include "VEXRawColl.h"

/// Several curves that count as one, such as the borders of two faces. The first member is the reference: the edge
/// curve evaluates and measures like it.
class VEXEdgeCurve : public VEXClass<VEXEdgeCurve, VEXCurve> {
public:
  static constexpr unsigned TypeCode = 0x03400003;
  VEXEdgeCurve();
  ~VEXEdgeCurve() override;

  VEXCurve* GetNext(const VEXCurve* after = nullptr) const; // null at the end
  VEXPCurve* GetCurveOn(const VEXSurface*) const;
  short GetRelativeOrientation(const VEXCurve* member) const; // 1 or -1 against the first; 0 for a stranger
  void GetMemberLimits(const VEXCurve* member, VEXCrvLimits&) const;
  /// Corresponding parameters of this curve and a member. 1 done, 0 for a stranger.
  int GetParamOn(const VEXCurve* member, const VEXCrvParam& own, VEXCrvParam& on) const;
  int GetParamFrom(const VEXCurve* member, const VEXCrvParam& on, VEXCrvParam& own) const;
  void SetCurves(const VEXListPtrVEXCurve&, const VEXCrvLimits*, const VEXRawCollint& orientations);

  VEXCurve* GetReferenceCurve() override;
  const VEXKnotVector* GetKnotVector() const override;
  bool IsPeriodic() const override;
  std::uint64_t GetChangeCount() const override;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
  void GetWhole(double& low, double& high) const override;
  void Evaluate(double t, VEXCrvEvalCommand, VEXCrvEvalResult&) const override;
  void Enter() override;
  void Leave(int mode, VEXHDKJournalList*) override;

private:
  struct Member;
  const Member* Find(const VEXCurve*) const;
  double Correspond(const Member& from, const Member& to, double t) const;
  std::vector<std::unique_ptr<Member>> _members;
};
using VEXEdgeCurve_var = VEXVar<VEXEdgeCurve>;
using VEXListPtrVEXEdgeCurve = VEXListPtr<VEXEdgeCurve>;

/// The curve of every edge.
class VEXSimCurve : public VEXClass<VEXSimCurve, VEXEdgeCurve> {
public:
  static constexpr unsigned TypeCode = 0x03430004;

protected:
  unsigned GetTypeCode() const override { return TypeCode; }
};

/// Walks the members in their order.
class VEXEdgeCurveIterator {
public:
  explicit VEXEdgeCurveIterator(VEXEdgeCurve* curve) : _curve(curve) {}
  void Reset() { _next = 0, _found.clear(), _searched = false; }
  void SetRepetitions(int allowed) { _repetitions = allowed, Reset(); } // a curve met twice is given twice
  void SetLeafScan(int on) { _leaves = on, Reset(); }                   // into members that are edge curves themselves
  void SetTargetType(unsigned code) { _target = code, Reset(); }
  void AppendMandatorySurface(VEXSurface* surface) { _surfaces.push_back(surface), Reset(); } // only curves on these
  VEXCurve* Next();                                                                           // null at the end

private:
  void Collect(VEXEdgeCurve*);
  bool IsWanted(VEXCurve*) const;

  VEXEdgeCurve* _curve;
  int _repetitions = 0, _leaves = 0;
  unsigned _target = VEXCurve::TypeCode;
  std::vector<VEXSurface*> _surfaces;
  std::vector<VEXCurve*> _found;
  std::size_t _next = 0;
  bool _searched = false;
};
