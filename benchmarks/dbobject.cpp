// Measures changes of product objects: notifications, updates at the end of a command, names, filing, undo and drawing.
#include "Pair.h"
#include "PlainFile.h"
#include "Utils/TransactionHelpers.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "database/OxDbXrecord.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "dbobject/VyreDbGeo.h"
#include "dbobject/display/Glyphs.h"
#include "dbobject/display/LevelOfDetail.h"
#include "dbobject/display/PointWeeding.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivAnchor.h"
#include "framework/KivDrawingState.h"
#include "framework/KivStreams.h"
#include "graphics/OxGiRecorder.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "settings/base/VyreITreeoidObject.h"
#include "support/BuiltFile.h"

// An entity with attributes, as product modules define them, and a plain struct with the same values.
enum : std::uint32_t { kHeight = 0x020F0001, kText = 0x040F0002, kPosts = 0x010F0003 };

class SignImp : public VyreImpEnt {
public:
    // Reads the fields in the order in which dwgOutFieldsVersioned() writes them: those of the
    // base class, then `station`. The version is only passed on, since `station` is filed alike
    // for each version.
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = VyreImpEnt::dwgInFieldsVersioned(filer, version)) return status;
        return filer->readDouble(station);
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = VyreImpEnt::dwgOutFieldsVersioned(filer, version)) return status;
        return filer->writeDouble(station);
    }
    double station = 12;
};

class Sign : public VyreDbBridgeImpl<VyreDbEntity, SignImp> {
    VYRE_DECLARE_CLASS(Sign);
};
VYRE_DEFINE_CLASS(Sign, VyreDbEntity, .creator = oxrxCreate<Sign>, .dxfName = u"SIGN")

namespace {

// Adds both kinds of notices into one number, so a change that is announced when it begins and
// when it ends counts twice.
struct Counter : OxDbDatabaseReactor {
    void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
    void objectModified(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
    long notices = 0;
};

// Does nothing but add up the values it's given at the end of a command. `sum` is shared by all
// objects, so a single comparison can show whether updates were lost.
class Updated : public OxDbObject, public VyreITreeoidObject {
public:
    using OxDbObject::ownerId;
    bool getAttribute(VyreAttribute&, const Key&) const override { return false; }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }
    void commandEndedUpdate(const std::uint64_t&, std::uint64_t value) override { sum += value; }
    static inline std::uint64_t sum = 0;
};

struct PlainSign {
    // Serves writing and reading, depending on the record passed in, so the order of these calls
    // is the layout of the file.
    template <class Record>
    void file(Record record) {
        record.value(owner);
        record.value(layer), record.value(linetype), record.value(material), record.value(plotStyle);
        record.value(color), record.value(linetypeScale), record.value(lineWeight), record.value(plotStyleType);
        record.value(transparency), record.value(visibility);
        record.value(flags), record.value(name), record.value(description);
        record.value(height), record.value(text), record.value(posts), record.value(station);
        record.bytes(guid);
        record.value(folder);
    }

    // Sets the strings before writing. Structs that are read start with empty ones.
    void fill() {
        description = u"Beside the road";
        text = u"Welcome";
    }

    OxDbSoftPointerId owner, folder;
    OxDbHardPointerId layer, linetype, material, plotStyle;
    std::uint32_t color = 0, transparency = 0, name = 0;
    std::int32_t lineWeight = 0, plotStyleType = 0, visibility = 0, posts = 2;
    std::uint8_t flags = 32;
    double linetypeScale = 1, height = 2.5, station = 12;
    CString description, text;
    GUID guid;
};

OxDbObjectId add(OxDbDatabase& drawing, OxDbObject* object) {
    OxDbObjectId id;
    bench::keep(drawing.addOxDbObject(id, object));
    object->close();
    return id;
}

// Compares 20 registrations, only one of which is for the changed object's class, with a single plain reactor.
void measureNotices(VyreBaseServices& services) {
    // The vector gets its full size at once, because the reactors are registered by address and
    // must not move. The counters are also declared before the drawings, so they outlive them.
    std::vector<Counter> registered(20);
    Counter plain;
    OxDbDatabase ours, reference;
    std::vector<OxDbObjectId> ids;
    for (OxDbDatabase* const drawing : {&ours, &reference}) {
        drawing->disableUndoRecording(true);
        ids.push_back(add(*drawing, new OxDbLine));
    }
    // Only the first counter asks for lines. The other 19 ask for Xrecords, none of which is
    // changed here, so they cost only the decision not to call them.
    for (Counter& counter : registered)
        services.addClassReactor(&counter, &ours, &counter == &registered[0] ? OxDbLine::desc() : OxDbXrecord::desc());
    reference.addReactor(&plain);
    const auto modify = [](OxDbObjectId id) {
        // The temporary lives until the end of the statement, so each pass opens the line,
        // announces the change and closes it again.
        for (int i = 0; i < 100'000; ++i) OpenedObject<OxDbLine>(id, OxDb::kForWrite)->assertWriteEnabled();
    };
    bench::pair(
        "modify an object 100,000 times, 20 class reactors / 1 reactor", 20, [&] { modify(ids[0]); },
        [&] { modify(ids[1]); });
    reference.removeReactor(&plain);
    // Both lines are changed equally often, so the counter for lines must have as many notices as
    // the plain one.
    if (registered[0].notices != plain.notices) std::puts("notices are missing");
}

// Compares one command that updates 100,000 objects with ten commands that update 10,000 each.
void measureCommandEnd(VyreBaseServices& services) {
    OxDbDatabase drawing;
    drawing.disableUndoRecording(true);
    std::vector<OxDbObjectId> ids;
    for (int i = 0; i < 100'000; ++i) ids.push_back(add(drawing, new Updated));
    // Only requests the updates between the start and the end of a transaction; the objects get
    // them when the transaction ends.
    const auto command = [&](int first, int count) {
        drawing.transactions().startTransaction();
        for (int i = first; i < first + count; ++i) services.addUpdateObject(ids[i], 1);
        drawing.transactions().endTransaction();
    };
    bench::pair(
        "update 100,000 objects in one command / in ten commands", 10, [&] { command(0, 100'000); },
        [&] {
            for (int i = 0; i < 10; ++i) command(i * 10'000, 10'000);
        });
    // Ten rounds, each with 100,000 updates on either side, and each update adds 1: 10 * 2 *
    // 100,000 = 2,000,000.
    if (Updated::sum != 2'000'000) std::puts("updates are missing");
}

// Gives each entity a name. Each time, the drawing has to check that no other entity has this name.
void measureNames() {
    Sign::rxInit();
    // Counts the signs of all runs, so that runs can start with different numbers. With 10,000
    // signs per run, the first one names them from "Sign 10001" on, the second from "Sign 20001"
    // on. The remainder keeps the start below 100,000, so names come back after a while.
    static int made = 0;
    struct Signs {
        explicit Signs(int count) : first((made += count) % 100'000) {
            drawing.disableUndoRecording(true);
            for (int i = 0; i < count; ++i) ids.push_back(add(drawing, new Sign));
        }
        const int first;
        OxDbDatabase drawing;
        std::vector<OxDbObjectId> ids;
    };
    bench::growth<Signs>(
        {{"name 100,000 entities", [](Signs& signs) {
              for (int number = signs.first; const OxDbObjectId id : signs.ids) {
                  CString text;
                  text.Format(u"Sign %d", ++number);
                  OpenedObject<Sign>(id, OxDb::kForWrite)->setKey(VyreAtom::findOrCreate(text, VyreAttribute::kATOM));
              }
          }}});
}

void measureEntities() {
    constexpr int count = 100'000;
    Sign::rxInit();
    OxDbDatabase drawing;
    drawing.disableUndoRecording(true);
    const auto plain = bench::makePlain<PlainSign>(count);
    // Sets the strings, which are empty by default. The other defaults in the struct equal the
    // values of the signs below, and have to change together with them.
    for (const auto& each : plain) each->fill();
    OxDbObjectId id;
    for (int i = 0; i < count; ++i) {
        auto* const sign = new Sign;
        sign->setDescription(u"Beside the road");
        sign->setDouble(kHeight, 2.5);
        sign->setString(kText, u"Welcome");
        sign->setInt(kPosts, 2);
        // Ends up as the id of the last sign, whose attributes are read further down.
        id = add(drawing, sign);
    }

    const char16_t* const path = u"C:\\signs.dwg";
    const CString plainPath = u"C:\\signs.bin";
    bench::pair(
        "save 100,000 entities / plain structs (at most 3)", 5, [&] { bench::keep(drawing.saveAs(path)); },
        [&] { bench::writePlain(plain, plainPath, drawing); }, bench::Clock::Wall);
    // Reads the files that the saving above left behind, so the two measurements can't change
    // places.
    bench::pair(
        "open 100,000 entities / plain structs", 5,
        [&] {
            OxDbDatabase read(false);
            bench::keep(read.readDwgFile(path));
        },
        [&] { bench::readPlain<PlainSign>(count, plainPath, drawing); }, bench::Clock::Wall);

    const OpenedObject<Sign> sign(id);
    // A reference into the open sign, so `sign` has to stay open as long as it's used.
    const VyreAttributeBucket& bucket = *sign->impForRead()->attributes();
    OxDbObject* const object = sign.get();
    // Hold only the ids at first. getAttribute() fills in the values in place, so the same three
    // can be used again and again.
    VyreAttribute attributes[] = {VyreAttribute(kHeight), VyreAttribute(kText), VyreAttribute(kPosts)};
    bench::pair(
        "read an attribute of any object / of a known bucket", 20,
        [&] {
            for (int i = 0; i < 300'000; ++i)
                for (VyreAttribute& attribute : attributes)
                    bench::keep(vyreGetAttributeBin(object)->getAttribute(attribute));
        },
        [&] {
            for (int i = 0; i < 300'000; ++i)
                for (VyreAttribute& attribute : attributes) bench::keep(bucket.getAttribute(attribute));
        });
}

// Measures common commands on 100,000 signs: add, change, undo, copy and erase.
void measureGrowth() {
    // One drawing goes through all the steps below in their order, and the later ones rely on the
    // state that the earlier ones left.
    struct Signs {
        explicit Signs(int count) : count(count) {}
        // Opens the signs one after another and ends with an undo mark, so that a single undo()
        // takes back the whole change.
        void change(const std::function<void(Sign&)>& work) {
            for (const OxDbObjectId id : ids) work(*OpenedObject<Sign>(id, OxDb::kForWrite));
            undoMark(&drawing);
        }
        const int count;
        OxDbDatabase drawing;
        OxArray<OxDbObjectId> ids;
    };
    bench::growth<Signs>({
        {"add 100,000 signs",
         [](Signs& signs) {
             for (int i = 0; i < signs.count; ++i) {
                 OxDbObjectId id;
                 auto* const sign = new Sign;
                 transAddToModelSpace(id, sign, &signs.drawing);
                 sign->close();
                 signs.ids.append(id);
             }
             // Separates adding from changing. Without it, undoing the change would take the signs
             // away as well.
             undoMark(&signs.drawing);
         }},
        {"change them", [](Signs& signs) { signs.change([](Sign& sign) { sign.setDouble(kHeight, 3); }); }},
        {"undo the change", [](Signs& signs) { undo(&signs.drawing); }},
        {"copy them",
         [](Signs& signs) {
             OxDbIdMapping map;
             // A status other than zero means failure. The copies aren't appended to `ids`, so the
             // last step erases only the original signs.
             if (signs.drawing.deepCloneObjects(signs.ids, signs.drawing.modelSpaceId(), map)) std::abort();
             undoMark(&signs.drawing);
         }},
        {"erase them", [](Signs& signs) { signs.change([](Sign& sign) { sign.erase(); }); }},
    });
}

// Moves signs that are anchored to a road, together with the road.
void measureRoadside() {
    struct Roadside {
        // The road is made in the initialiser list and becomes ids[0], to which each sign is
        // anchored.
        explicit Roadside(int count) : ids{add(drawing, new OxDbLine)} {
            drawing.disableUndoRecording(true);
            for (int i = 0; i < count; ++i) {
                auto* const anchor = new KivObjectAnchor;
                anchor->addReference(ids[0], 0);
                auto* const sign = new VyreDbGeo;
                if (sign->setAnchor(anchor)) std::abort();
                ids.push_back(add(drawing, sign));
            }
        }
        // Has to be declared before `ids`, because members are initialised in this order and the
        // road is added to the drawing while `ids` is being initialised.
        OxDbDatabase drawing;
        std::vector<OxDbObjectId> ids;
    };
    bench::growth<Roadside>({{"move 100,000 signs with their road", [](Roadside& roadside) {
                                  // Lists the road and all signs as moved before the first of them
                                  // is transformed, and is emptied at the end so that nothing
                                  // later finds them there.
                                  auto& moved = KivDrawingState::of(&roadside.drawing)->moved;
                                  moved = {roadside.ids.begin(), roadside.ids.end()};
                                  for (const OxDbObjectId id : roadside.ids)
                                      OpenedObject<OxDbEntity>(id, OxDb::kForWrite)
                                          ->transformBy(OxGeMatrix3d().setToTranslation({1, 0, 0}));
                                  moved.clear();
                              }}});
}

// Compares arrow glyphs with polylines through the same points.
void measureGlyphs() {
    std::vector<VyreArrowGlyph> glyphs;
    std::vector<std::vector<OxGePoint3d>> outlines;
    for (int i = 0; i < 10'000; ++i) {
        glyphs.emplace_back(OxGePoint3d(i, 0, 0), OxGeVector3d(1, i, 0), ArrowShape::kBlock, ArrowShape::kTip);
        outlines.push_back(glyphs.back().outline(8));
    }
    OxGiRecorder sink;
    // The sink shouldn't collect what it's given, or storing would be measured too.
    sink.isRecording = false;
    OxGiViewportDraw& draw = sink.viewportDraw();
    bench::pair(
        "draw 10,000 glyphs / their polylines (at most 2)", 20,
        [&] {
            for (const VyreArrowGlyph& glyph : glyphs) glyph.drawWithTraits(&draw);
        },
        [&] {
            for (const auto& points : outlines) {
                // The polyline is built anew for each drawing, so the reference includes that
                // cost.
                OxDbPolyline line;
                for (unsigned int i = 0; i < points.size(); ++i) line.addVertexAt(i, {points[i].x, points[i].y});
                draw.geometry().pline(line);
            }
        });
}

// Both kinds of pieces draw through this, so that they differ only in their level of detail.
bool drawMesh(OxGiWorldDraw* draw, int height) {
    OxGePoint3d points[16];
    for (int i = 0; i < 16; ++i) points[i].set(i, i % 4, height);
    draw->geometry().polyline(16, points);
    return true;
}
struct PlainPiece : OxGiDrawable {
    bool subWorldDraw(OxGiWorldDraw* draw) override { return drawMesh(draw, 1); }
};
struct Piece : VyreLODChildDrawable {
    using VyreLODChildDrawable::VyreLODChildDrawable;
    bool subWorldDraw(OxGiWorldDraw* draw) override { return drawMesh(draw, 1); }
};
struct Pieces : VyreLODManagerDrawable {
    VyreLODChildDrawable* createChild(std::uint32_t, const OxDbObject*, VyreLODManagerDrawable* manager) override {
        return new Piece(manager);
    }
};

void measureLevelOfDetail() {
    OxDbDatabase drawing;
    const OpenedObject<OxDbLine> owner(add(drawing, new OxDbLine));
    OxGiRecorder sink;
    sink.isRecording = false;
    KivStreamOxGi stream(&sink.viewportDraw(), owner.get());
    Pieces pieces;
    // The owner and the viewport are set up before the container is asked for, and the bounds come
    // last so that they cover all pieces.
    const auto fill = [&](std::uint32_t count) {
        pieces.setOwner(owner.get());
        pieces.prepareViewport(stream, false);
        VyreLODViewportContainer* const shown = pieces.getViewportContainer(0, false);
        for (std::uint32_t i = 0; i < count; ++i) shown->add(pieces.getChild(i, false, false, false, true));
        OxDbExtents extents;
        bench::keep(shown->bounds(extents));
    };
    // clear() drops the pieces, so that each round has to create them again. Ten times the pieces
    // should take about ten times as long.
    bench::pair(
        "fill a viewport with 10,000 pieces / 1,000 (at most 12)", 20, [&] { fill(10'000), pieces.clear(); },
        [&] { fill(1'000), pieces.clear(); });
    // The last round above left `pieces` empty, and drawing needs them filled.
    fill(10'000);
    std::vector<PlainPiece> plain(10'000);
    bench::pair(
        "draw 10,000 pieces / without level of detail (at most 2)", 20, [&] { sink.drawForViewport(pieces); },
        [&] {
            for (PlainPiece& piece : plain) sink.draw(&piece);
        });
}

// Removes unneeded points from a surveyed line. The reference only computes the same distances and angles.
void measureWeeding() {
    OxArray<OxGePoint3d> surveyed;
    // A slow wave in y with small steps in z. 79 and 100 have no common divisor, so z takes each
    // multiple of 0.0001 from 0 to 0.0099 once per 100 points, in scattered order: 0, 0.0079,
    // 0.0058, 0.0037 and so on.
    for (int i = 0; i < 1'000'000; ++i) surveyed.append({i * 0.5, std::sin(i * 0.01), (i % 100 * 79 % 100) * 1e-4});
    OxArray<OxGePoint3d> points, removed;
    double best = 1e300, bestReference = 1e300;
    for (int round = 0; round < 10; ++round) {
        // Weeding changes `points` itself, so each round starts from the surveyed ones again.
        points = surveyed;
        removed.removeAll();
        best = std::min(best,
                        bench::seconds([&] { vyreWeedPoints(points, 100, 0.01, 0.01, removed, 0, 0, 0.001, false); }));
        bestReference = std::min(bestReference, bench::seconds([&] {
                                     double turns = 0;
                                     // The first and the last point are skipped, since an angle
                                     // needs a neighbour on both sides.
                                     for (int i = 1; i + 1 < surveyed.length(); ++i) {
                                         const OxGeVector3d in = surveyed[i] - surveyed[i - 1];
                                         const OxGeVector3d out = surveyed[i + 1] - surveyed[i];
                                         // Lengths in plan, without z. They can't be zero, because
                                         // x grows by 0.5 from point to point.
                                         const double length = OxGeVector2d(in.x, in.y).length(),
                                                      next = OxGeVector2d(out.x, out.y).length();
                                         // The cosine of the turn in plan; the next line adds the
                                         // change of slope as an angle.
                                         turns += (in.x * out.x + in.y * out.y) / (length * next);
                                         turns += std::atan2(in.z, length) - std::atan2(out.z, next);
                                     }
                                     bench::keep(turns);
                                 }));
    }
    bench::print("remove unneeded of 1,000,000 points / measure them (at most 3)", best, bestReference);
    // Looks at the last round; a weeding that does nothing, or removes nearly all, would make the
    // time meaningless.
    if (removed.isEmpty() || points.length() < 3) std::puts("nothing was weeded, or all");
}

}  // namespace

void* moduleInstanceHandle = nullptr;

int main() {
    HostSession host;
    // The module has to be loaded before getVyreBaseServices() is called below.
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    measureNotices(*getVyreBaseServices());
    measureCommandEnd(*getVyreBaseServices());
    // measureGrowth() doesn't call Sign::rxInit() itself, so it has to come after this or
    // measureEntities().
    measureNames();
    measureEntities();
    measureGrowth();
    measureRoadside();
    measureGlyphs();
    measureLevelOfDetail();
    measureWeeding();
}
