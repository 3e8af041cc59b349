#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <stdexcept>

/// The mean time of a call, in microseconds. It is given the numbers from 0 on.
template <class Call> double MeanTime(int number, Call call) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < number; ++i)
    call(i);
  return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / number;
}

/// Both times of a call, in microseconds, and their ratio.
inline void Report(benchmark::State& state, double ownTime, double otherTime) {
  state.counters["other_us"] = otherTime;
  state.counters["own_us"] = ownTime;
  state.counters["times_faster"] = otherTime / ownTime;
  state.counters["times_slower"] = ownTime / otherTime;
}

/// Times our call and reports how many times as long the other way to the same answers takes.
template <class Ours, class Other> void Compare(benchmark::State& state, Ours ours, int otherCalls, Other other) {
  const double otherTime = MeanTime(otherCalls, other);
  int i = 0;
  const auto start = std::chrono::steady_clock::now();
  for (auto _ : state)
    ours(i++);
  const std::chrono::duration<double, std::micro> all = std::chrono::steady_clock::now() - start;
  Report(state, all.count() / i, otherTime);
}

inline void Demand(bool holds, const char* what) {
  if (!holds)
    throw std::runtime_error(what);
}
