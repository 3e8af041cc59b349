#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "VEXGeometry.h"
#include "VEXSoftwareConfiguration.h"

/// One order of a journal: what became of what.
class VEXHDKJournal {
public:
  enum Type { None = 0, Creation = 21, Modification = 23, Division = 24, Merge = 25, Deletion = 26, Keeping = 27 };
  virtual ~VEXHDKJournal() = default;
};
using VEXListPtrVEXHDKJournal = VEXListPtr<VEXHDKJournal>;

/// A number that an order carries; the naming of features reads it.
class VEXHDKJournalInfo {
public:
  explicit VEXHDKJournalInfo(int number) : _number(number) {}
  int GetNumber() const { return _number; }

private:
  int _number;
};

class VEXHDKJournalItem : public VEXHDKJournal {
public:
  VEXHDKJournalItem(Type type, const VEXListPtrVEXGeometry& first, const VEXListPtrVEXGeometry& last,
                    const VEXHDKJournalInfo* info = nullptr);
  VEXHDKJournalItem(const VEXHDKJournalItem&);

  Type GetType() const { return _type; }
  VEXHDKJournalInfo* GetInfo() const { return _info.get(); } // null without one
  const VEXListPtrVEXGeometry& GetFirstObjects() const { return _first; }
  const VEXListPtrVEXGeometry& GetLastObjects() const { return _last; } // none of a kept or deleted object
  void RemoveFirst(VEXGeometry* object) { _first.RemoveValue(object); }

private:
  Type _type;
  VEXListPtrVEXGeometry _first, _last;
  std::vector<VEXGeometry_var> _kept; // what an order names stays readable
  std::unique_ptr<VEXHDKJournalInfo> _info;
};

/// What operators report: which cells came from which. It holds orders and nested lists.
class VEXHDKJournalList : public VEXHDKJournal {
public:
  explicit VEXHDKJournalList(VEXSoftwareConfiguration* = nullptr, VEXHDKJournalList* parent = nullptr) {}
  VEXHDKJournalList(const VEXHDKJournalList&) = delete;
  VEXHDKJournalList& operator=(const VEXHDKJournalList&) = delete;

  VEXHDKJournal* Next(VEXHDKJournal* after = nullptr) const;
  void GetOrders(const VEXGeometry* about, VEXListPtrVEXHDKJournal&) const;

  void ReportCreation(const VEXListPtrVEXGeometry& from, VEXGeometry* made, const VEXHDKJournalInfo* = nullptr);
  void ReportCreation(VEXGeometry* from, VEXGeometry* made, const VEXHDKJournalInfo* = nullptr);
  void ReportKeeping(VEXGeometry*);
  void ReportDeletion(const VEXListPtrVEXGeometry&, const VEXHDKJournalInfo* = nullptr);
  /// An order that is there already is not repeated.
  void Report(Type, const VEXListPtrVEXGeometry& first, const VEXListPtrVEXGeometry& last,
              const VEXHDKJournalInfo* = nullptr);

  /// A kept object answers itself, an unmentioned one nothing; a surface or curve is followed through the cells that
  /// carry it. Chain 1: to the end of the chain.
  void FindFirsts(const VEXGeometry*, VEXListPtrVEXGeometry&) const;
  void FindLasts(const VEXGeometry*, VEXListPtrVEXGeometry&, int chain = 1) const;

  void Copy(const VEXHDKJournalList*, int = 1);
  void InsertJournal(VEXHDKJournalList*); // the inserted list is used up
  void Deactivate(VEXHDKJournal*);
  /// Composes chains, whatever their order: A to B and B to C become A to C. One order a result remains.
  void Tass();

private:
  using Mentions = std::unordered_map<const VEXGeometry*, std::vector<VEXHDKJournalItem*>>;

  void Append(std::unique_ptr<VEXHDKJournalItem>);
  std::vector<VEXHDKJournalItem*> Items() const; // those of nested lists too
  std::vector<VEXHDKJournalItem*> ItemsAbout(const VEXGeometry*) const;
  template <class Find> void FindThroughCells(const VEXGeometry*, bool isFirst, Find, VEXListPtrVEXGeometry&) const;
  bool Holds(Type, const VEXListPtrVEXGeometry& first, const VEXListPtrVEXGeometry& last) const;

  std::vector<std::unique_ptr<VEXHDKJournal>> _orders;
  std::vector<std::unique_ptr<VEXHDKJournal>> _inactive; // readable, without effect
  std::vector<VEXHDKJournalList*> _nested;               // of the orders
  Mentions _mentions;                                    // the other orders, by each object they name
  mutable std::size_t _next = 0;                         // where the last walk stands
};
