#pragma once

// The visitor pattern without a fixed list of classes. A class that can be visited doesn't know its visitors, and a
// visitor names the classes that it can visit. Entities are visited as VyreDbEntity:
//
//     struct CountEntities : VyreVisitors::VyreBaseVisitor, VyreVisitors::VyreVisitor<VyreDbEntity, bool> {
//         bool visit(VyreDbEntity&) override { return ++count; }
//     …
//     entity.accept(counter);  // returns the result of `visit`
//
// A class that must be visited as itself overrides `accept` and returns the result of `acceptAs(*this, visitor)`.
namespace VyreVisitors {

class VyreBaseVisitor {
public:
    virtual ~VyreBaseVisitor() = default;
};

template <class Visited, class Result>
class VyreVisitor {
public:
    virtual Result visit(Visited& visited) = 0;

protected:
    ~VyreVisitor() = default;
};

// Determines what `accept` returns if the visitor can't visit the class: by default, a value-initialised result.
template <class Result, class Visited>
struct DefaultCatchAll {
    static Result onUnknownVisitor(Visited&, VyreBaseVisitor&) { return Result(); }
};

template <class Result, template <class, class> class CatchAll = DefaultCatchAll>
class VyreBaseVisitable {
public:
    virtual ~VyreBaseVisitable() = default;
    virtual Result accept(VyreBaseVisitor& visitor) = 0;

protected:
    template <class Visited>
    static Result acceptAs(Visited& visited, VyreBaseVisitor& visitor) {
        if (auto* const fitting = dynamic_cast<VyreVisitor<Visited, Result>*>(&visitor)) return fitting->visit(visited);
        return CatchAll<Result, Visited>::onUnknownVisitor(visited, visitor);
    }
};

}  // namespace VyreVisitors
