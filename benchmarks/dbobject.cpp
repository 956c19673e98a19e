// Product objects while they are changed: who hears of it, and what happens at the end of the command.
#include "Pair.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "database/OxDbXrecord.h"
#include "database/OxTransactionManager.h"
#include "frame/base/VyreBaseServices.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "settings/VyreITreeoidObject.h"

namespace {

struct Counter : OxDbDatabaseReactor {
    void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
    void objectModified(const OxDbDatabase*, const OxDbObject*) override { ++notices; }
    long notices = 0;
};

class Updated : public OxDbObject, public VyreITreeoidObject {
public:
    using OxDbObject::ownerId;
    bool getAttribute(VyreAttribute&, const Key&) const override { return false; }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }
    void commandEndedUpdate(const std::uint64_t&, std::uint64_t value) override { sum += value; }
    static inline std::uint64_t sum = 0;
};

OxDbObjectId add(OxDbDatabase& drawing, OxDbObject* object) {
    OxDbObjectId id;
    bench::keep(drawing.addOxDbObject(id, object));
    object->close();
    return id;
}

// 20 registrations, of which one concerns the object, against one plain reactor.
void measureNotices(VyreBaseServices& services) {
    std::vector<Counter> registered(20);
    Counter plain;
    OxDbDatabase ours, reference;
    std::vector<OxDbObjectId> ids;
    for (OxDbDatabase* const drawing : {&ours, &reference}) {
        drawing->disableUndoRecording(true);
        ids.push_back(add(*drawing, new OxDbLine));
    }
    for (Counter& counter : registered)
        services.addClassReactor(&counter, &ours, &counter == &registered[0] ? OxDbLine::desc() : OxDbXrecord::desc());
    reference.addReactor(&plain);
    const auto modify = [](OxDbObjectId id) {
        for (int i = 0; i < 100'000; ++i) OpenedObject<OxDbLine>(id, OxDb::kForWrite)->assertWriteEnabled();
    };
    bench::pair(
        "modify and close 100,000 times, 20 registrations / 1 reactor", 20, [&] { modify(ids[0]); },
        [&] { modify(ids[1]); });
    reference.removeReactor(&plain);
    if (registered[0].notices != plain.notices) std::puts("notices are missing");
}

// The end of a command with 100,000 objects to update, against ten times one with 10,000.
void measureCommandEnd(VyreBaseServices& services) {
    OxDbDatabase drawing;
    drawing.disableUndoRecording(true);
    std::vector<OxDbObjectId> ids;
    for (int i = 0; i < 100'000; ++i) ids.push_back(add(drawing, new Updated));
    const auto command = [&](int first, int count) {
        drawing.transactions().startTransaction();
        for (int i = first; i < first + count; ++i) services.addUpdateObject(ids[i], 1);
        drawing.transactions().endTransaction();
    };
    bench::pair(
        "update 100,000 objects in one command / in ten", 10, [&] { command(0, 100'000); },
        [&] {
            for (int i = 0; i < 10; ++i) command(i * 10'000, 10'000);
        });
    if (Updated::sum != 2'000'000) std::puts("updates are missing");
}

}  // namespace

int main() {
    HostSession host;
    if (host.loadModule(fromMachinePath(VYRE_BUILD_FOLDER "/VyrevBase.mox"))) return 1;
    measureNotices(*getVyreBaseServices());
    measureCommandEnd(*getVyreBaseServices());
}
