#pragma once

#include <memory>
#include <vector>

/// A row of values that several hold at once, so that a figure that stays is not copied for each drawing.
template <class T> class VEXSharedRow {
public:
  VEXSharedRow() = default;
  VEXSharedRow(std::vector<T> values) : _values(std::make_shared<const std::vector<T>>(std::move(values))) {}

  const std::vector<T>& Get() const {
    static const std::vector<T> none;
    return _values ? *_values : none;
  }
  operator const std::vector<T>&() const { return Get(); }
  std::size_t size() const { return Get().size(); }
  bool empty() const { return Get().empty(); }
  const T& operator[](std::size_t i) const { return Get()[i]; }
  const T& at(std::size_t i) const { return Get().at(i); }
  const T& front() const { return Get().front(); }
  const T& back() const { return Get().back(); }
  auto begin() const { return Get().begin(); }
  auto end() const { return Get().end(); }

private:
  std::shared_ptr<const std::vector<T>> _values;
};
