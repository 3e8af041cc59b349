#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXHDKJournal.h"
#include "VEXISpecObject.h"
#include "VEXMathGridOfPoints.h"

/// What a command was given, by place in the selection from 1, and the copies that it works on where originals are to
/// be kept. It tells what people have worked on.
class VEXKyKeptOriginals {
public:
  struct Input {
    VEXISpecObject_var original, copy; // the copy is null where the original itself is worked on
    std::unique_ptr<VEXHDKJournalList> journal;
  };
  struct Work {
    int place;            // of the copy
    bool isDone, isTaken; // by people; over by the original
  };
  /// The journals of all inputs, by the same places. Null where none was made.
  class Journals {
  public:
    explicit Journals(const VEXKyKeptOriginals& originals) : _inputs(originals._inputs) {}
    int Size() const { return static_cast<int>(_inputs.size()); }
    VEXHDKJournal* operator[](int place) const { return _inputs[static_cast<std::size_t>(place) - 1].journal.get(); }

  private:
    const std::vector<Input>& _inputs;
  };
  /// A feature, and the shapes that it has had without any work of people.
  class Seen {
  public:
    explicit Seen(const VEXISpecObject_var& seen) : feature(seen) { AddShape(); }
    void AddShape() { _shapes.emplace_back(feature); }
    bool IsUntouched() const; // or what was done is taken back
    VEXISpecObject_var feature;

  private:
    struct Shape {
      explicit Shape(const VEXISpecObject_var&);
      bool operator==(const Shape&) const;
      VEXBody_var body;
      VEXMathGridOfPoints net;
      std::vector<double> weights;
      std::uint64_t changes;
    };
    std::vector<Shape> _shapes;
  };

  // Inputs
  int Size() const { return static_cast<int>(_inputs.size()); }
  Input& operator[](int place) { return _inputs[static_cast<std::size_t>(place) - 1]; }
  int LocateCopy(const VEXISpecObject_var&) const; // 0: it is none
  void MakeRoom(int place);
  void Take(int place, const VEXISpecObject_var& original); // a copy that had this place before keeps its work
  void RecallFormer();                                      // such copies follow those of the present selection
  void AddToJournal(const VEXHDKJournalList&, int place);   // without this place a new one becomes the last
  void RemoveInputs() { _inputs.clear(); }

  // Work. Copies count from when they are noted.
  void NoteCopy(const VEXISpecObject_var& copy, const VEXISpecObject_var& original);
  std::vector<Seen*> FindUntouched(const VEXISpecObject_var&); // as an original or a copy
  /// The last one first: it may be a copy of a former one, which takes over what was done on it.
  std::vector<Work> FindWork() const;
  std::vector<VEXISpecObject_var> GiveIdleCopies(); // and forgets all copies

private:
  struct Copy {
    Seen copy, original;
  };
  std::vector<Input> _inputs, _former;
  std::vector<Copy> _copies;
};
