#pragma once

#include <benchmark/benchmark.h>

#include <time.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <stdexcept>
#include <string>

// Each benchmark checks its answers, then measures one path with `Compare` or `Measure`. Both add a row to the table
// that `benchmarks` prints at its end.

/// The most that a path may take: a time, or that of the other way so many times over.
struct Limit {
  double microseconds = std::numeric_limits<double>::infinity();
  double timesOther = std::numeric_limits<double>::infinity();
};
inline Limit Milliseconds(double n) { return {.microseconds = 1000 * n}; }
inline Limit TimesOther(double n) { return {.timesOther = n}; }

inline void Demand(bool holds, const char* what) {
  if (!holds)
    throw std::runtime_error(what);
}

/// Time that the process has worked, in microseconds, so that other programs change nothing; for work that all cores
/// share, the time that has passed.
enum class Clock { Working, Passing };
inline double Now(Clock clock) {
  timespec now;
  clock_gettime(clock == Clock::Working ? CLOCK_PROCESS_CPUTIME_ID : CLOCK_MONOTONIC, &now);
  return 1e6 * static_cast<double>(now.tv_sec) + 1e-3 * static_cast<double>(now.tv_nsec);
}

/// The mean time of a call, in microseconds, in the best of several runs. It is given the numbers from 0 on.
template <class Call> double BestTime(Call call, Clock clock = Clock::Working) {
  constexpr double longEnough = 1e4, atMostInAll = 3e6;
  const double begin = Now(clock);
  double best = std::numeric_limits<double>::infinity();
  int next = 0, number = 1;
  for (int runs = 0; runs < 9 && (runs == 0 || Now(clock) - begin < atMostInAll);) {
    const double start = Now(clock);
    for (int i = 0; i < number; ++i)
      call(next++);
    const double time = Now(clock) - start;
    if (time < longEnough && number < 1'000'000) {
      number *= 4;
      continue;
    }
    best = std::min(best, time / number);
    ++runs;
  }
  return best;
}

inline void AddRow(const char* row) {
  if (const char* table = std::getenv("VEX_BENCH_TABLE"))
    if (std::FILE* file = std::fopen(table, "a")) {
      std::fputs(row, file);
      std::fclose(file);
    }
}

/// Adds a row to the table, and shows it with the benchmark's own line. Times are in microseconds, 0 for none.
inline void Report(benchmark::State& state, const char* path, Limit limit, double ours, double other = 0) {
  const auto text = [](const char* format, double value) {
    char buffer[64];
    std::snprintf(buffer, sizeof buffer, format, value);
    return std::string(buffer);
  };
  const auto time = [&text](double t) {
    return t <= 0 ? "" : t < 1000 ? text("%.3g us", t) : text("%.3g ms", t / 1000);
  };
  const bool isTime = limit.microseconds < 1e300, isRatio = limit.timesOther < 1e300;
  const bool isKept = ours <= limit.microseconds && (!isRatio || ours <= limit.timesOther * other);
  const std::string most = isTime ? time(limit.microseconds) : isRatio ? text("%.3g x other", limit.timesOther) : "";
  char row[256];
  std::snprintf(row, sizeof row, "%-64s %10s %10s %14s  %s\n", path, time(ours).c_str(), time(other).c_str(),
                most.c_str(), isTime || isRatio ? isKept ? "kept" : "MISSED" : "");
  AddRow(row);
  for (auto _ : state)
    state.SetIterationTime(ours * 1e-6);
  state.SetLabel(isKept ? "" : "limit missed");
  if (other > 0)
    state.counters["times_other"] = ours / other;
}

/// A path against the other way to the same answers.
template <class Ours, class Other>
void Compare(benchmark::State& state, const char* path, Limit limit, Ours ours, Other other,
             Clock clock = Clock::Working) {
  const double otherTime = BestTime(other, clock);
  Report(state, path, limit, BestTime(ours, clock), otherTime);
}

template <class Ours>
void Measure(benchmark::State& state, const char* path, Limit limit, Ours ours, Clock clock = Clock::Working) {
  Report(state, path, limit, BestTime(ours, clock));
}

/// Runs a benchmark once, since it measures by itself. A wrong answer has a row of its own in the table.
template <void (*Function)(benchmark::State&)> void RunOnce(benchmark::State& state) {
  try {
    Function(state);
  } catch (const std::exception& wrong) {
    AddRow((std::string(wrong.what()) + "  WRONG\n").c_str());
    state.SkipWithError(wrong.what());
  }
}
#define VEX_BENCHMARK(function)                                                                                        \
  BENCHMARK(RunOnce<function>)->Name(#function)->Iterations(1)->UseManualTime()->Unit(benchmark::kMicrosecond)
