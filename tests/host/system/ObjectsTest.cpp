/*
 * Checks the object model: reference counts, interfaces bound to classes, extensions that add data
 * to a whole, creation by name, and the errors that go with them. Thing is the class most tests
 * work on, and alive tells whether its objects were really destroyed. Interfaces reach it through
 * small ties that forward to it or to an extension, and VEXFillDictionary records which tie serves
 * which pair. Some bindings are made at load time and others inside a test, where the order
 * matters.
 */
#include <gtest/gtest.h>

#include "VEXCallbackManager.h"
#include "VEXClassFactory.h"
#include "VEXFatalError.h"
#include "VEXFillDictionary.h"
#include "VEXInputError.h"
#include "VEXMsgCatalog.h"
#include "VEXObject.h"
#include "VEXXHContext.h"

namespace twins {
namespace {
// Two classes share the written name twins::Twin. Hidden is the way to reach this one, because the
// name finds the Twin outside the unnamed namespace once that is declared.
struct Twin : VEXClass<Twin, VEXBaseUnknown> {};
using Hidden = Twin;
} // namespace
struct Twin : VEXClass<twins::Twin, VEXBaseUnknown> {};
} // namespace twins

namespace {

class IName : public VEXClass<IName, VEXBaseUnknown> {
public:
  static constexpr GUID Id = VEXGuid("{7B03CDDC-5D99-457F-A22B-191FBB5FA1D1}");
  virtual int GetName() = 0;
};
class IFlag : public VEXClass<IFlag, VEXBaseUnknown> {
public:
  virtual int GetFlag() = 0;
};
class ISetFlag : public VEXClass<ISetFlag, VEXBaseUnknown> {
public:
  virtual void SetFlag(int) = 0;
};

int alive = 0;

class Thing : public VEXClass<Thing, VEXBaseUnknown> {
public:
  Thing() { ++alive; }
  // The destructor takes one off for copies too, so they have to be counted here.
  Thing(const Thing& other) : VEXClass(other) { ++alive; }
  ~Thing() override { --alive; }
  int GetName() { return 42; }
};
class SmallThing : public VEXClass<SmallThing, Thing> {};
// Its C++ base is SmallThing but its declared parent is Thing, and questions about its kind follow
// the declaration.
class OddThing : public VEXClass<OddThing, SmallThing, Thing> {}; // declared higher than it stands

struct NameOfThing : VEXTIE<IName, Thing> {
  using VEXTIE::VEXTIE;
  int GetName() override { return Self()->GetName(); }
};
// Pairs the class with the interface; the function makes the tie when the interface is asked for.
const VEXFillDictionary nameBinding(Thing::MetaObject(), IName::MetaObject(),
                                    [](VEXBaseUnknown* thing) -> VEXBaseUnknown* { return new NameOfThing(thing); });

// Holds a value on behalf of a Thing. Both ties below work on this one object, so what ISetFlag
// writes is what IFlag reads.
class FlagOfThing : public VEXClass<FlagOfThing, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "Thing";
  static inline int wholesSeenAtTheEnd = 0;
  ~FlagOfThing() override {
    // While the extension ends, its whole must still be complete enough to answer.
    const VEXVar<Thing> whole(GetImpl());
    wholesSeenAtTheEnd += whole && whole->GetName() == 42;
  }
  int flag = 0;
};
struct GetFlagOfThing : VEXTIE<IFlag, FlagOfThing> {
  using VEXTIE::VEXTIE;
  int GetFlag() override { return Self()->flag; }
};
struct SetFlagOfThing : VEXTIE<ISetFlag, FlagOfThing> {
  using VEXTIE::VEXTIE;
  void SetFlag(int flag) override { Self()->flag = flag; }
};
const VEXFillDictionary getFlag(FlagOfThing::MetaObject(), IFlag::MetaObject(),
                                [](VEXBaseUnknown* it) -> VEXBaseUnknown* { return new GetFlagOfThing(it); });
const VEXFillDictionary setFlag(FlagOfThing::MetaObject(), ISetFlag::MetaObject(),
                                [](VEXBaseUnknown* it) -> VEXBaseUnknown* { return new SetFlagOfThing(it); });

class IRestless : public VEXClass<IRestless, VEXBaseUnknown> {};
struct Restless : VEXClass<Restless, IRestless> {
  static constexpr const char* Extends = "Thing";
  static inline int ends;
  static inline bool reached, madeAgain;
  ~Restless() override {
    ++ends;
    const VEXVar<IName> name(GetImpl()); // asked for the first time
    reached = name && name->GetName() == 42;
    // Asks for the very part that is ending. This must give nothing, since a new Restless would
    // have to end in its turn.
    madeAgain = VEXVar<IRestless>(GetImpl());
    GetImpl()->GetCallbackManager()->DispatchCallbacks("ends");
  }
};

// Makes a SmallThing when a Thing is asked for by name, so the caller has to rely on the interface
// and not on the exact class.
struct Maker : VEXClass<Maker, VEXICreateInstance> {
  static constexpr const char* CodeExtends = "Thing";
  HRESULT CreateInstance(void** out) override {
    *out = static_cast<VEXBaseUnknown*>(new SmallThing);
    return S_OK;
  }
};

} // namespace

TEST(Objects, AnInterfaceKeepsTheWholeAlive) {
  VEXVar<IName> name;
  VEXBaseUnknown_var thing = VEXBaseUnknown_var::Take(new Thing);
  name = thing;
  VEXVar<IName> again(thing);
  // Asking twice gives the same interface pointer while the first is held.
  EXPECT_EQ(static_cast<IName*>(name), static_cast<IName*>(again));
  EXPECT_TRUE(name == thing);
  EXPECT_EQ(name->IsAKindOf("Thing"), 1);
  thing = nullptr;
  again = nullptr;
  // The other handles are empty, so the interface alone keeps the Thing.
  EXPECT_EQ(alive, 1);
  EXPECT_EQ(name->GetName(), 42);
  name = nullptr;
  EXPECT_EQ(alive, 0);
  // Using an empty handle throws an error that can be caught.
  EXPECT_THROW(name->GetName(), VEXError);
}

TEST(Objects, ADataExtensionServesAllItsInterfacesAndEndsBeforeItsWhole) {
  FlagOfThing::wholesSeenAtTheEnd = 0;
  {
    const VEXBaseUnknown_var thing = VEXBaseUnknown_var::Take(new SmallThing);
    // This handle is gone after the statement, yet the 7 remains, because the flag lives in the
    // extension that the whole keeps. SmallThing has it from its parent Thing.
    VEXVar<ISetFlag>(thing)->SetFlag(7);
    EXPECT_EQ(VEXVar<IFlag>(thing)->GetFlag(), 7);
  }
  EXPECT_EQ(FlagOfThing::wholesSeenAtTheEnd, 1);
  EXPECT_EQ(alive, 0);
}

TEST(Objects, APartThatEndsReachesItsWholeButNotItself) {
  Restless::ends = 0;
  // The binding outlasts this temporary object; the next line depends on it.
  VEXFillDictionary(Restless::MetaObject(), IRestless::MetaObject());
  // The Thing has no other owner, so it and its extension end with this statement, before the
  // counters are read.
  EXPECT_TRUE(VEXVar<IRestless>(VEXVar<Thing>::Take(new Thing)));
  EXPECT_EQ(Restless::ends, 1);
  EXPECT_TRUE(Restless::reached);
  EXPECT_FALSE(Restless::madeAgain);
  EXPECT_EQ(alive, 0);
}

TEST(Objects, CopiesTakeValuesOnly) {
  const auto thing = VEXVar<Thing>::Take(new Thing);
  VEXVar<ISetFlag>(thing)->SetFlag(7);
  const VEXVar<Thing> second(thing);
  // Copying the handle above shares the object, while this copies the object itself. The copy
  // starts without the extension's data, so its flag is 0 and not 7.
  const auto copy = VEXVar<Thing>::Take(new Thing(*thing));
  EXPECT_EQ(VEXVar<IFlag>(copy)->GetFlag(), 0);
  EXPECT_FALSE(copy == thing);
}

TEST(Objects, HandlesPassReferencesOn) {
  auto thing = VEXVar<Thing>::Take(new Thing);
  VEXVar<IName> name;
  ASSERT_EQ(thing->QueryInterface(IName::Id, reinterpret_cast<void**>(name.Out())), S_OK);
  VEXListValVEXBaseUnknown_var list;
  list.Append(thing);
  // The list holds the Thing and is asked with its interface, so the objects must be compared and
  // not the pointers. Positions start at 1.
  EXPECT_EQ(list.Locate(name), 1); // the same object
  thing = nullptr;
  list.RemoveAll();
  IName* given = name.Give();
  EXPECT_FALSE(name);
  // Give empties the handle without releasing, so the caller now owns the last reference and
  // Release leaves none.
  EXPECT_EQ(given->Release(), 0u);
  EXPECT_EQ(alive, 0);
}

TEST(Objects, KindIsDeclared) {
  const auto odd = VEXVar<OddThing>::Take(new OddThing);
  EXPECT_EQ(odd->IsAKindOf("Thing"), 1);
  EXPECT_EQ(odd->IsAKindOf("SmallThing"), 0);
  EXPECT_EQ(odd->IsAKindOf(nullptr), 0);
  EXPECT_STREQ(odd->IsA(), "OddThing");
}

TEST(Objects, ABindingMadeLateIsFound) {
  class ILate : public VEXClass<ILate, VEXBaseUnknown> {};
  const auto thing = VEXVar<Thing>::Take(new Thing);
  // This failure must not be remembered, or the binding made below would never be found.
  EXPECT_FALSE(VEXVar<ILate>(thing));
  struct Late : VEXTIE<ILate, Thing> {
    using VEXTIE::VEXTIE;
  };
  VEXFillDictionary(Thing::MetaObject(), ILate::MetaObject(),
                    [](VEXBaseUnknown* it) -> VEXBaseUnknown* { return new Late(it); });
  EXPECT_TRUE(VEXVar<ILate>(thing));
}

TEST(Objects, AreMadeByNameThroughACodeExtension) {
  VEXFillDictionary(Maker::MetaObject(), VEXICreateInstance::MetaObject());
  void* out = nullptr;
  ASSERT_EQ(VEXInstantiateComponent("Thing", IName::Id, &out), S_OK);
  // The pointer comes back untyped and goes through VEXBaseUnknown before it is cast down to the
  // interface.
  const auto name = VEXVar<IName>::Take(static_cast<IName*>(static_cast<VEXBaseUnknown*>(out)));
  EXPECT_EQ(name->GetName(), 42);
  EXPECT_LT(VEXInstantiateComponent("NoSuchThing", IName::Id, &out), 0);
  // A failed call clears the result, which still held the pointer from the call before.
  EXPECT_EQ(out, nullptr);
}

TEST(Objects, AreMadeByTheirNamedCreator) {
  VEXFillDictionary("NamedThing",
                    [](void* definition) -> VEXBaseUnknown* { return definition ? new SmallThing : nullptr; });
  int definition = 0;
  EXPECT_TRUE(VEXBaseUnknown_var::Take(VEXCreateExternalObject("AnyLibrary", "NamedThing", &definition)));
  // Without a definition this creator returns null, and the caller gets the same answer as for an
  // unknown name.
  EXPECT_EQ(VEXCreateExternalObject("AnyLibrary", "NamedThing"), nullptr);
  EXPECT_EQ(VEXCreateExternalObject("AnyLibrary", "NoSuchThing"), nullptr);
}

TEST(Objects, IdentifiersAreReadWholeAndMayBeSeveral) {
  constexpr GUID id = VEXGuid("{15f9b81d-EA86-4F6F-9BCD-8A4B53756A3F}");
  static_assert(id.Data1 == 0x15F9B81D && id.Data2 == 0xEA86 && id.Data3 == 0x4F6F);
  static_assert(id.Data4[0] == 0x9B && id.Data4[1] == 0xCD && id.Data4[7] == 0x3F);
  // Differs from the first in its last digit alone, so the text must be read to its end. Large and
  // small letters count the same.
  static_assert(id != VEXGuid("{15F9B81D-EA86-4F6F-9BCD-8A4B53756A3E}"));
  const auto thing = VEXVar<Thing>::Take(new Thing);
  VEXBaseUnknown_var name;
  // The identifier is unknown until it is bound to IName below; then one interface answers to two
  // identifiers.
  EXPECT_EQ(thing->QueryInterface(id, reinterpret_cast<void**>(name.Out())), E_NOINTERFACE);
  VEXFillDictionary(id, IName::MetaObject());
  EXPECT_EQ(thing->QueryInterface(id, reinterpret_cast<void**>(name.Out())), S_OK);
  EXPECT_TRUE(dynamic_cast<IName*>(name.operator->()));
}

TEST(Objects, AClassMayBeExtendedBeforeItIsKnown) {
  // The extension names Thing_Drafting as its whole before that class has been described.
  VEXMetaClass* maker = fct_RetrieveMetaObject("EarlyExtension", 2, VEXBaseUnknown::MetaObject(), "Thing_Drafting",
                                               "Any", 8, []() -> VEXBaseUnknown* { return new FlagOfThing; });
  VEXFillDictionary(maker, IFlag::MetaObject(),
                    [](VEXBaseUnknown* it) -> VEXBaseUnknown* { return new GetFlagOfThing(it); });
  VEXFillDictionary(fct_RetrieveMetaObject("Thing_Drafting", 1, nullptr, "vexnull", "Any", 8), IName::MetaObject(),
                    [](VEXBaseUnknown* it) -> VEXBaseUnknown* { return new NameOfThing(it); });
  // The name is put together at run time, so it has another address than the literals above and
  // must be compared by its characters.
  const auto late = VEXBaseUnknown_var::Take(new VEXObject((std::string("Thing") + "_Drafting").c_str()));
  EXPECT_STREQ(late->IsA(), "Thing_Drafting");
  EXPECT_EQ(VEXVar<IFlag>(late)->GetFlag(), 0);
  EXPECT_FALSE(VEXVar<IName>(late)); // that is for real objects of the class
  // A name that merely begins alike gets no extension.
  EXPECT_FALSE(VEXVar<IFlag>(VEXBaseUnknown_var::Take(new VEXObject("Thing_Drawing"))));
}

TEST(Objects, ANameBelongsToOneClass) {
  // Hidden has to take the name first, so that the other Twin is the one refused below.
  EXPECT_STREQ(twins::Hidden::ClassName(), "twins::Twin");
  EXPECT_EQ(twins::Hidden::MetaObject(), twins::Hidden::MetaObject());
  try {
    twins::Twin::MetaObject();
    ADD_FAILURE() << "one is taken for the other";
  } catch (const VEXFatalError& error) {
    EXPECT_NE(std::string(error.what()).find("twins::Twin"), std::string::npos);
  }
}

TEST(Objects, EveryoneAnswersTheBase) {
  struct ClassObject : VEXBaseUnknown {
    VEXMetaClass* GetMetaObject() const override {
      return fct_RetrieveMetaObject("ClassObject", 1, nullptr, "VEXNull", "Any", 8);
    }
  } object;
  void* out = nullptr;
  ASSERT_EQ(object.QueryInterface(VEXBaseUnknown::ClassId(), &out), S_OK);
  EXPECT_EQ(out, &object);
  // Gives back the reference that QueryInterface added; the object itself stands on the stack.
  object.Release();
  EXPECT_EQ(object.QueryInterface(IClassFactory::Id, &out), E_NOINTERFACE);
  EXPECT_EQ(out, nullptr);
}

TEST(Errors, InputErrorsSpeakTheUsersLanguage) {
  VEXMsgCatalog::Define("ExtendTest", "Degenerate = The edge has no length.");
  EXPECT_EQ(VEXInputError("Degenerate", "ExtendTest").GetText(), "The edge has no length.");
  // A key without a text is shown as it is.
  EXPECT_EQ(VEXInputError("Unknown", "ExtendTest").GetText(), "Unknown");
  // Find counts from 1, so the text must begin with these words and the place of the error.
  EXPECT_EQ(VEXFrFOpeInputError().GetText().Find("Invalid input (ObjectsTest.cpp:"), 1);
  EXPECT_EQ(VEXError::OutOfMemory().GetReturn(), E_OUTOFMEMORY);
}

TEST(Errors, TheProtectedBlockHoldsHostErrorsOnly) {
  EXPECT_TRUE(VEXXHContext::Run([] {}));
  // An error of the host is caught and reported as false.
  EXPECT_FALSE(VEXXHContext::Run([] { throw VEXToleranceError("too fine"); }));
  int number = 0;
  VEXXHContext::Run([] { throw VEXError("open shell", 6051); },
                    [&](const VEXError& error) { number = error.GetNumber(); });
  EXPECT_EQ(number, 6051);
  // The function owns a unique_ptr and cannot be copied, so Run has to take it without a copy.
  EXPECT_TRUE(VEXXHContext::Run([owned = std::make_unique<int>(1)] {}));
  // Running out of memory and failed assertions are not swallowed but reach the caller.
  EXPECT_THROW(VEXXHContext::Run([] { throw std::bad_alloc(); }), std::bad_alloc);
  EXPECT_THROW(VEXXHContext::Run([] { VEXAssert(false, "n > 0"); }), VEXFatalError);
  try {
    VEXAssert(false, "n > 0");
  } catch (const VEXFatalError& error) {
    EXPECT_STREQ(error.what(), "AssertionFailed:n > 0");
    EXPECT_NE(std::string(error.GetFile()).find("ObjectsTest.cpp"), std::string::npos);
  }
}

namespace {
class NeverNamed : public VEXClass<NeverNamed, VEXBaseUnknown> {};
class AnswersItself : public VEXClass<AnswersItself, NeverNamed> {};
} // namespace

TEST(Objects, AnInterfaceIsAnsweredByNameBeforeAnybodyElseUsesIt) {
  const auto object = VEXBaseUnknown_var::Take(new AnswersItself);
  // Nothing here has asked for the meta object of NeverNamed, so making the derived object must be
  // enough for its parent's name to be found.
  EXPECT_TRUE(VEXBaseUnknown_var::Take(object->Query("NeverNamed")));
}
