// Measures grips while they are dragged and drawn, and large selections.
#include <unordered_map>

#include "Pair.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "editor/OxEdSelection.h"
#include "graphics/OxGiRecorder.h"
#include "grips/GripDimensions.h"
#include "grips/GripGlyph.h"
#include "grips/LineConstraints.h"
#include "grips/MarkerTable.h"
#include "grips/VyreDbGripData.h"
#include "grips/VyreGrip.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "support/Allocations.h"
#include "support/BuiltFile.h"

namespace {

// There is no delete for the line here: the drawing receives it, and after close(), callers reach
// it only by the returned id.
OxDbObjectId add(OxDbDatabase& drawing) {
    OxDbObjectId id;
    auto* const line = new OxDbLine;
    bench::keep(drawing.addOxDbObject(id, line));
    line->close();
    return id;
}

// Measures a mouse move. It may take 20 µs: users notice a delay of 1 ms, and a drag may move many grips at once.
void measureMove() {
    OxDbDatabase drawing;
    const OxDbObjectId id = add(drawing);
    VyreGrip grip({3, 4, 0}, *OpenedObject<OxDbLine>(id));
    const auto handler = std::make_shared<KivValueHandler>();
    // The constraint and the dimensions belong to the grip and also point back to it, so the grip
    // has to stay at its address.
    grip.setConstraint(std::make_unique<VyreGripConstrainToLine>(&grip, OxGeVector3d::kXAxis, OxGeVector3d::kZAxis));
    grip.setDimensions(std::make_unique<Vyre_GripDimensionsPosition>(&grip, handler, handler, OxGePoint3d(),
                                                                     OxGeVector3d::kXAxis, OxGeVector3d::kYAxis,
                                                                     OxGeVector3d::kZAxis, 1.0, std::uint8_t{0}));
    OxDbDimRecords kept;
    // Refers to the records above and is destroyed before them, because it is declared later. Keep
    // this order.
    const OxDbDimRecords::Collecting collecting(kept);
    OxArray<OxDbDimData*> records;
    // The drag begins and the dimensions are requested once, before the timing. The moves below
    // continue this one drag.
    grip.beginDrag(false);
    grip.hostRecord()->hotGripDimension(grip.hostRecord(), id, 1, records);

    OxGiRecorder sink;
    // Without recording, the time and the allocations of a move aren't mixed with those of storing
    // what was drawn.
    sink.isRecording = false;
    double x = 0;
    const auto move = [&] {
        KivStreamOxGi stream(&sink.viewportDraw(), nullptr);
        // The point moves on by 0.01 each time, so no move can reuse the result of the one before.
        bench::keep(grip.dragTo({x += 0.01, 5, 1}));
        grip.drawDrag(stream);
        grip.drawGlyph(stream, OxDb::kHotGrip, 5);
    };
    // One move runs before the counter is installed, so that buffers which are only allocated on
    // first use don't count.
    move();
    // Static, so that the function below can reach it without a capture.
    static int allocations = 0;
    onAllocation = [](std::size_t) { ++allocations; };
    constexpr int moves = 10'000;
    // Starts at 1 s, well above the 0.2 s that 10,000 moves take at the limit of 20 µs.
    double best = 1;
    for (int round = 0; round < 20; ++round)
        best = std::min(best, bench::seconds([&] {
                            for (int i = 0; i < moves; ++i) move();
                        }));
    // Removed before printing, which may allocate memory itself and would be counted.
    onAllocation = nullptr;
    bench::print("move the mouse during a drag / 20 us", best / moves, 20e-6);
    // The number is the total of all 20 rounds, or 200,000 moves. Nothing is printed if there was
    // none.
    if (allocations) std::printf("%d allocations\n", allocations);
}

void measureGlyphs() {
    constexpr int count = 10'000;
    std::vector<std::unique_ptr<VyreDbGripData>> grips;
    std::vector<std::vector<OxGePoint3d>> shapes;
    for (int i = 0; i < count; ++i) {
        const OxGePoint3d point(i, 0, 0);
        grips.push_back(std::make_unique<VyreDbGripData>(point, 0, 0));
        OxArray<OxGePoint3d> shape;
        // Shapes are computed before the timing, with the same size of 5 as the grips are drawn
        // with. The reference only pays for the drawing calls.
        buildGripGlyphShape(shape, GripGlyph::kSquare, 5, 1, point);
        shapes.emplace_back(shape.begin(), shape.end());
    }
    OxGiRecorder sink;
    OxGiViewportDraw& draw = sink.viewportDraw();
    bench::pair(
        "draw 10,000 grips / their polygons", 20,
        [&] {
            // Both sides empty the recorder first. Otherwise the records of earlier runs would
            // pile up and make later runs slower.
            sink.clear();
            for (const auto& grip : grips) grip->viewportDraw(&draw, {}, OxDb::kWarmGrip, nullptr, 5);
        },
        [&] {
            sink.clear();
            for (const auto& shape : shapes) {
                const auto size = static_cast<std::uint32_t>(shape.size());
                draw.subEntityTraits().setFillType(OxGi::kFillAlways);
                // A polygon closes itself, so it gets the outline without its last point, while
                // the polyline below needs that point to close. The size is unsigned, so an empty
                // shape would wrap around here.
                draw.geometry().polygon(size - 1, shape.data());
                draw.subEntityTraits().setFillType(OxGi::kFillNever);
                draw.subEntityTraits().setColor(251);
                draw.geometry().polyline(size, shape.data());
            }
        });
}

void measureSelection() {
    OxDbDatabase drawing;
    // Keeps the 100,000 new lines from also filling the undo records. None of this setup is timed.
    drawing.disableUndoRecording(true);
    OxEdSelection selection;
    // Each line is new, so all ids differ, and the markers repeat from 0 to 6.
    for (int i = 0; i < 100'000; ++i) selection.addPlain(add(drawing), i % 7);
    // Owns the list that both sides read in every run, so it has to outlive the measurement.
    const ResbufChain chain = selection.toResbuf();
    bench::pair(
        "process 100,000 selected entities / vector and map", 10,
        [&] {
            VyreImpSelectionSet set;
            bench::keep(set.addSelectionResult(chain.get()));
            const VyreMarkerTable markers(set);
            bench::keep(markers.get_count());
        },
        [&] {
            std::vector<std::pair<OxDbObjectId, std::int64_t>> set;
            std::unordered_map<std::uint64_t, std::set<std::int64_t>> markers;
            for (const resbuf* element = chain.get(); element; element = element->rbnext) {
                // Only elements of this type are read as entities, and the others are skipped.
                if (element->restype != 5006) continue;
                OxDbObjectId id;
                bench::keep(oxdbGetObjectId(id, element->resval.rlname));
                // The marker is taken from the element right behind the entity, without a check
                // for the end. This relies on the chain having one there.
                set.emplace_back(id, element->rbnext->resval.rint);
            }
            // Groups the markers by entity and drops duplicates. Here each entity has one marker,
            // so the map gets 100,000 entries.
            for (const auto& [id, marker] : set) markers[id.value()].insert(marker);
            bench::keep(markers.size());
        });
}

}  // namespace

int main() {
    HostSession host;
    // A result other than zero means that loading failed, which ends the program before anything
    // is measured. The session lives until the end of main(), so the module is there for all three
    // measurements.
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    measureMove();
    measureGlyphs();
    measureSelection();
}
