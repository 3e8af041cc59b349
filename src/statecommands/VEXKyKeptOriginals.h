#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXHDKJournal.h"
#include "VEXISpecObject.h"
#include "VEXKnotVector.h"
#include "VEXMathGridOfPoints.h"

/// What a command was given, and the copies that it works on where originals are to be kept. It tells what people have
/// worked on.
class VEXKyKeptOriginals {
public:
  struct Work {
    int place;            // of the copy
    bool isDone, isTaken; // by people; over by the original
  };
  /// A feature, and the shapes that it has had without any work of people.
  class Seen {
  public:
    explicit Seen(const VEXISpecObject_var& seen) : feature(seen) { AddShape(); }
    void AddShape();
    bool IsUntouched() const; // or what was done is taken back
    VEXISpecObject_var feature;

  private:
    struct Shape {
      explicit Shape(const VEXISpecObject_var&);
      bool IsSameAs(const Shape&) const;
      VEXBody_var body;
      VEXMathGridOfPoints net;
      std::vector<VEXKnotVector> knots;
      std::vector<double> weights;
      std::uint64_t changes;
    };
    std::vector<Shape> _shapes;
  };

  VEXKyKeptOriginals() = default;
  VEXKyKeptOriginals(const VEXKyKeptOriginals&) = delete; // both would end the same journals
  VEXKyKeptOriginals& operator=(const VEXKyKeptOriginals&) = delete;
  ~VEXKyKeptOriginals() { RemoveJournals(); }
  void Forget();

  // By place in the selection, from 1. Null entries possible.
  VEXListValVEXISpecObject_var features; // as they were given
  VEXListValVEXISpecObject_var copies;   // none where the original itself is worked on
  VEXListPtrVEXHDKJournal journals;      // owned

  void Take(int place, const VEXISpecObject_var& original); // a copy that had this place before keeps its work
  void RecallFormer();                                      // such copies follow those of the present selection
  void MakeRoomForJournal(int place);
  void AddToJournal(const VEXHDKJournalList&, int place); // without this place a new one becomes the last
  void RemoveJournals();

  // Work. Copies count from when they are noted.
  void NoteCopy(const VEXISpecObject_var& copy, const VEXISpecObject_var& original);
  std::vector<Seen*> FindUntouched(const VEXISpecObject_var&); // as an original or a copy
  /// The last one first: it may be a copy of a former one, which takes over what was done on it.
  std::vector<Work> FindWork() const;
  std::vector<VEXISpecObject_var> GiveIdleCopies(); // and forgets all that were noted

private:
  struct Former {
    VEXISpecObject_var original, copy;
    std::unique_ptr<VEXHDKJournal> journal;
  };
  struct Copy {
    Seen copy, original;
  };
  std::vector<Former> _former; // whose places others have taken
  std::vector<Copy> _noted;
};
