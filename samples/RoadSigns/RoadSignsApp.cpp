#include "RoadSign.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "frame/ModuleEntry.h"

namespace {

// Puts some signs into each new drawing.
class RoadSignsApp : public VyreAppMox {
public:
    RoadSignsApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(u"RoadSigns130", moduleHandle, extensionState, u"RoadSigns") {}

    void onDrawingOpened(OxDbDatabase* drawing, int flag) override {
        constexpr int isNew = 1;
        if (flag == isNew) addSigns(*drawing);
    }

private:
    static void addSigns(OxDbDatabase& drawing) {
        const OpenedObject<OxDbDictionary> all(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
        auto* signs = new OxDbDictionary;
        OxDbObjectId id;
        if (!all || all->setAt(u"ROAD_SIGNS", signs, id)) {
            delete signs;
            return;
        }
        const struct {
            const char16_t *name, *text;
            double station;
        } samples[] = {
            {u"Entry", u"Welcome to Alder Hill", 12.5}, {u"Limit", u"50", 80}, {u"School", u"Caution: school", 310}};
        for (const auto& [name, text, station] : samples) {
            auto* sign = new RoadSign(text, station);
            if (signs->setAt(name, sign, id))
                delete sign;
            else
                sign->close();
        }
        signs->close();
    }
};

}  // namespace

VYRE_DEFINE_MODULE(RoadSignsApp)
