#pragma once

/// Flags of an analysis. They remember how they were when they were last accepted; what was never accepted compares
/// with no flags at all.
class VEXKyParameters {
public:
  explicit VEXKyParameters(unsigned flags = 0) : _flags(flags) {}
  VEXKyParameters(const VEXKyParameters&) = default;
  VEXKyParameters& operator=(const VEXKyParameters&) = default;
  virtual void AcceptChanges() { _accepted = _flags; }
  virtual ~VEXKyParameters() = default;

  int GetFlag(unsigned flag) const { return (_flags & flag) != 0; }
  void SetFlag(unsigned flag) { _flags |= flag; }
  void UnSetFlag(unsigned flag) { _flags &= ~flag; }
  unsigned GetFlags() const { return _flags; }
  int TestChangesOnFlag(unsigned flag) const { return ((_flags ^ _accepted) & flag) != 0; }

protected:
  unsigned _flags;

private:
  unsigned _accepted = 0;
};
