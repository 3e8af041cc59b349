/*
 * Finds the teeth of a comb that stand out: minima, maxima and inflections, or one tooth where all
 * are equal. Search lists the teeth that count from the last to the first, sets its tolerances,
 * corrects the given extremes and closes the ring; Run then compares runs of equal neighbours.
 * Inflections are sought in the comb's own values instead, as teeth of sign 0 matter there. Run
 * moves its result out, so a Search serves once.
 */
#include "VEXKyParticularTeeth.h"

#include <algorithm>
#include <optional>

namespace {

struct Tooth {
  int index;
  double value;
};

class Search {
public:
  explicit Search(const VEXKyCombValues& comb)
      : _comb(comb), _least(comb.Round(comb.least)), _greatest(comb.Round(comb.greatest)) {
    double size = 0; // of the greatest finite value
    for (int i = static_cast<int>(comb.lengths.size()) - 1; i >= 0; --i)
      if (!comb.IsLeftOut(i)) {
        _teeth.push_back({i, comb.GetValue(i)});
        if (!comb.IsInfinite(comb.lengths[i]))
          size = std::max(size, std::abs(_teeth.back().value));
      }
    // Both tolerances grow with the values: a size of 200 gives 0.002 and 0.0000002. CloseRing
    // needs them set.
    _near = 1e-5 * size;
    _equal = 1e-9 * size;
    TakeSmallExtremes();
    if (comb.isClosed)
      CloseRing();
  }

  std::vector<VEXKyParticularTooth> Run() {
    if (std::abs(_greatest - _least) <= _near)
      FindOnlyValue();
    else
      FindExtremes();
    FindInflections();
    return std::move(_found);
  }

private:
  /// Extremes below the resolution may have been given as 0, though no tooth has that value.
  void TakeSmallExtremes() {
    const auto [least, greatest] = std::minmax_element(
        _teeth.begin(), _teeth.end(), [](const Tooth& one, const Tooth& other) { return one.value < other.value; });
    // With a resolution of 0.01, a least value given as 0 and a smallest tooth of 0.004, the least
    // becomes 0.004.
    for (const auto& [extreme, tooth] : {std::pair(&_least, least), {&_greatest, greatest}})
      if (*extreme == 0 && tooth != _teeth.end() && std::abs(tooth->value) < _comb.resolution)
        *extreme = tooth->value;
  }

  /// Round a closed curve every tooth has two neighbours. The search begins where two of them differ.
  void CloseRing() {
    const int last = static_cast<int>(_comb.lengths.size()) - 1;
    if (_teeth.size() < 3 || _teeth.front().index != last || _teeth.back().index != 0 ||
        !IsNear(_teeth.front().value, _teeth.back().value))
      return;
    const auto differ = [this](const Tooth& one, const Tooth& next) {
      return std::abs(one.value - next.value) > _equal;
    };
    const auto start = std::adjacent_find(_teeth.begin() + 1, _teeth.end(), differ);
    if (start == _teeth.end())
      return;
    // From 5, 5, 3, 4, 5 the rotation makes 5, 3, 4, 5, 5. Dropping the first, which is the same
    // place as tooth 0, leaves 3, 4, 5, 5: the run of 5 across the seam is whole and is judged
    // once.
    std::rotate(_teeth.begin() + 1, start + 1, _teeth.end());
    _teeth.erase(_teeth.begin());
    _isRing = true;
  }

  bool IsNear(double value, double extreme) const { return std::abs(value - extreme) <= _near; }

  void FindOnlyValue() {
    const auto tooth =
        std::find_if(_teeth.begin(), _teeth.end(), [&](const Tooth& t) { return IsNear(t.value, _greatest); });
    if (tooth != _teeth.end())
      _found.push_back({tooth->index, VEXKyOnlyValue});
  }

  void FindExtremes() {
    for (std::size_t begin = 0, end = 0; begin < _teeth.size(); begin = end) { // of equal neighbours
      do
        ++end;
      while (end < _teeth.size() && std::abs(_teeth[end].value - _teeth[end - 1].value) <= _equal);
      // The list runs backwards, so the entry ahead of begin is the tooth after it in the comb. At
      // an open end the neighbour stays empty.
      std::optional<double> after, before;
      if (begin > 0 || _isRing)
        after = _teeth[begin > 0 ? begin - 1 : _teeth.size() - 1].value;
      if (end < _teeth.size() || _isRing)
        before = _teeth[end < _teeth.size() ? end : 0].value;
      Judge(_teeth[begin], after, before);
    }
  }

  void Judge(const Tooth& tooth, std::optional<double> after, std::optional<double> before) {
    if (after && before && std::abs(tooth.value - _least) <= _comb.resolution) {
      // With a least value of 2, a tooth of 2 between 1 and 3 sees 3 on both sides and still
      // counts as the minimum.
      const double limit = _least - _near; // what lies below the least value is no neighbour of it
      if (*after < limit && *before >= limit)
        after = before;
      else if (*before < limit && *after >= limit)
        before = after;
    }
    const bool isAlone = !after && !before; // equal to all others, though not to both extremes
    // A tooth at an open end is compared twice with its single neighbour: 7 beside 5 is a maximum.
    const double one = after ? *after : before.value_or(0), other = before.value_or(one);
    if (isAlone ? IsNear(tooth.value, _greatest) : tooth.value > std::max(one, other))
      _found.push_back({tooth.index, IsNear(tooth.value, _greatest) ? VEXKyGlobalMaximum : VEXKyLocalMaximum});
    else if (isAlone ? IsNear(tooth.value, _least) : tooth.value < std::min(one, other))
      _found.push_back({tooth.index, IsNear(tooth.value, _least) ? VEXKyGlobalMinimum : VEXKyLocalMinimum});
  }

  void FindInflections() {
    int middle = -1; // the last one of those without value
    double after = 0;
    for (int i = static_cast<int>(_comb.lengths.size()) - 1; i >= 0; --i) {
      if (_comb.GetSign(i) != 0 && _comb.IsLeftOut(i))
        continue;
      const double value = _comb.GetValue(i);
      if (std::abs(value) <= _near) {
        // When teeth 3 to 0 have the values 4, 0, 0, -3, middle keeps 2, the first one met, and
        // the change of sign makes it the inflection. A step straight from 4 to -3 gives none.
        middle = std::max(middle, i);
        continue;
      }
      if (middle >= 0 && after * value < 0)
        _found.push_back({middle, VEXKyInflection});
      after = value;
      middle = -1;
    }
  }

  const VEXKyCombValues& _comb;
  double _least, _greatest;
  double _near = 0, _equal = 0; // to an extreme; to a neighbour
  bool _isRing = false;
  std::vector<Tooth> _teeth; // from the last to the first, without those left out
  std::vector<VEXKyParticularTooth> _found;
};

} // namespace

std::vector<VEXKyParticularTooth> VEXKyFindParticularTeeth(const VEXKyCombValues& comb) { return Search(comb).Run(); }
