#pragma once

// Visitors of single classes: a class lets itself be visited without knowing who may come, and a visitor names the
// classes that it is for.
//
//     struct CountSigns : VyreVisitors::VyreBaseVisitor, VyreVisitors::VyreVisitor<VyreDbRoadSign, bool> {
//         bool visit(VyreDbRoadSign&) override { return ++count; }
//     …
//     entity.accept(counter);  // what `visit` answers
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

// What a class answers to visitors that aren't for it.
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
