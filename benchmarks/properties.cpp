// Measures what the property palette does when the user selects objects, compared with only formatting the same values.
// The drawing has as many layers and blocks as a real project.
#include <vector>

#include "Pair.h"
#include "Utils/EditorClassIds.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "editor/PaletteObjects.h"
#include "editor/PalettePE.h"
#include "frame/base/VyreBaseServices.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "properties/VyreAttrPropertySource.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/BuiltFile.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/EnumTypeInfos.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

// The program registers 200 attributes with their type information, puts a value for each on 1,000
// walls and then queries the walls through the COM interfaces that a property palette uses. The
// global list of values ties the parts together: makeAttributes fills it, Wall reports its ids,
// main copies it to each wall, and the reference formats it directly. It therefore has to be
// complete before the first wall is made. Property values are requested as text, so that both
// sides end in formatted strings.
void* moduleInstanceHandle = nullptr;

namespace {

using A = VyreAttribute;

std::vector<A> values;  // one value for each attribute

class Wall : public VyreDbBridgeImpl<VyreDbEntity, VyreImpEnt> {
    VYRE_DECLARE_CLASS(Wall);

    // Reports the ids of all registered attributes and ignores the key, so each wall offers the
    // same 200 properties.
    void getAttributeIds(KivULongList& ids, const Key&) const override {
        for (const A& value : values) ids.add_tail(value.id());
    }
};
VYRE_DEFINE_CLASS(Wall, VyreDbEntity, .creator = oxrxCreate<Wall>, .dxfName = u"WALL")

template <class Record>
OxDbObjectId addRecords(OxDbObjectId tableId, int count) {
    OxDbObjectId id;
    const SmartObject<OxDbSymbolTable> table(tableId, OxDb::kForWrite);
    for (int i = 0; i < count; ++i) {
        auto* const record = new Record;
        CString name;
        name.Format(u"C-ROAD-%d", i);
        record->setName(name);
        // A result of zero means that the record was added and id was set. After the loop, id is
        // that of the last record added, with a count of 1,000 the one named C-ROAD-999.
        if (!table->add(record, id)) record->close();
    }
    return id;
}

// Registers 200 attributes: lengths, integers, enums, strings, layers and blocks.
void makeAttributes(OxDbObjectId layer, OxDbObjectId block) {
    // Creates a value, lets the caller set it and registers the type information under the same
    // id. The reference to the value is used only within this call, because the next emplace_back
    // may move the vector's content.
    const auto add = [](std::uint32_t kind, std::unique_ptr<VyreAttributeTypeInfo> info, auto&& set) {
        // The size is read before the new element exists, so the ids count from 0x0F8000: the
        // third attribute gets 0x0F8002, combined with its kind. This keeps ids distinct even
        // between attributes of the same kind.
        A& value = values.emplace_back(kind | (0x0F8000 + static_cast<std::uint32_t>(values.size())));
        set(value);
        info->setDisplayName(u"A property");
        registerAttributeTypeInfo(value.id(), std::move(info));
    };
    // Each of the 20 rounds adds ten attributes: five lengths and one each of integer, enum,
    // string, block and layer. The lengths differ, for example 12.345 * 2 + 3 = 27.69 for i = 2
    // and j = 3.
    for (int i = 0; i < 20; ++i) {
        for (int j = 0; j < 5; ++j)
            add(A::kDOUBLE, std::make_unique<VyreAttributeTypeInfoDistance>(),
                [&](A& value) { value.setValue<double>(12.345 * i + j); });
        add(A::kINT, std::make_unique<VyreAttributeTypeInfoInt>(), [&](A& value) { value.setValue<std::int32_t>(i); });
        // The table has the keys 0, 1 and 2, and i % 3 stays within them, so each value has a
        // text.
        add(A::kENUM,
            std::make_unique<VyreAttributeTypeInfoEnum>(std::make_unique<VyreEnumMapString>(
                VyreEnumMapString::Table{{0, u"Information"}, {1, u"Warning"}, {2, u"Prohibition"}})),
            [&](A& value) { value.setValue<std::int32_t>(i % 3); });
        add(A::kSTRING, std::make_unique<VyreAttributeTypeInfoString>(),
            [](A& value) { value.setString(u"Caution: school"); });
        auto blocks = std::make_unique<VyreAttributeTypeInfoBlockId>();
        blocks->setEnumMap(std::make_unique<VyreEnumMapBlock>());
        add(A::kHARDPOINTER, std::move(blocks), [&](A& value) { value.setValue<OxDbObjectId>(block); });
        add(A::kHARDPOINTER, std::make_unique<VyreAttributeTypeInfoLayerId>(),
            [&](A& value) { value.setValue<OxDbObjectId>(layer); });
    }
}

// Does what the palette does for a selection: lists each object's properties and reads their values as text.
void show(IPropertySource& source, const std::vector<OxDbObjectId>& selected) {
    for (const OxDbObjectId id : selected) {
        const ComPointer<IUnknown> object(static_cast<IPaletteObjectId*>(new PaletteObject(id)));
        OwnedVariant listed;
        source.GetProperties(object.get(), listed.out());
        // The array is read in place. Its elements may be used only until unaccess below.
        auto* const properties = static_cast<IUnknown**>(listed->parray->access());
        for (std::uint32_t i = 0; i < listed->parray->count(); ++i) {
            const ComPointer<IUnknown> property(properties[i]);
            OwnedVariant text;
            // The newer interface is asked first and gets the object itself. The older one is the
            // fallback and gets only the id.
            if (const auto second = property.query<IDynamicProperty2>(IDynamicProperty2::iid))
                second->GetCurrentValueData(object.get(), text.out());
            else if (const auto first = property.query<IDynamicProperty>(IDynamicProperty::iid))
                first->GetCurrentValueData(id, text.out());
            // Anything but a string ends the program. That includes a property with neither
            // interface, for which text was not filled.
            if (text->vt != VT_BSTR) std::abort();
        }
        listed->parray->unaccess();
    }
}

}  // namespace

int main() {
    HostSession host;
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    Wall::rxInit();
    setUiModuleLoaded(true);
    // show depends on this, because it accepts only strings as values.
    getVyreBaseServices()->setPropertyValuesAsText(true);
    OxDbDatabase& drawing = *host.newDocument();
    drawing.disableUndoRecording(true);
    // All layer attributes refer to the last of 1,000 layers, and all block attributes to the last
    // of 1,000 blocks. Looking up their names thus happens in tables of realistic size.
    makeAttributes(addRecords<OxDbLayerTableRecord>(drawing.layerTableId(), 1000),
                   addRecords<OxDbBlockTableRecord>(drawing.blockTableId(), 1000));
    // Creates the node if the drawing has none. The reference formats its values with these
    // settings.
    const OxDbObjectId settings =
        VyreDbSettingsNode::findSettingsNodeByPath(&drawing, u"Walls", VyreDbSettingsNode::PathMode::Create);
    std::vector<OxDbObjectId> walls(1000);
    for (OxDbObjectId& id : walls) {
        auto* const wall = new Wall;
        // Each wall stores all 200 values itself, 200,000 in total.
        for (const A& value : values) wall->setAttribute(value);
        if (drawing.addOxDbObject(id, wall)) return 1;
        wall->close();
    }
    // The source has to be registered before it can be found by its name below. The end of main
    // removes it again.
    VyreAttrPropertySource::registerForClass(Wall::desc(), u"Walls");
    auto* const sources = dynamic_cast<OPMPerInstancePropertySources*>(
        OxDbDatabase::desc()->queryX(OPMPerInstancePropertySources::desc()));
    IPropertySource& source = *sources->at(VyreAttrPropertySource::sourceNameForClass(Wall::desc()));

    // Formats as many values as one wall shows. The second measurement repeats it 1,000 times to
    // match 1,000 walls.
    const auto formatAll = [&] {
        for (const A& value : values)
            bench::keep(A::getTypeInfo(value.id(), &drawing)->formatValueForObject(value, settings));
    };
    bench::pair(
        "show 200 properties of an object / format their values", 300, [&] { show(source, {walls[0]}); }, formatAll);
    bench::pair(
        "show 200 properties of 1,000 objects / format their values", 5, [&] { show(source, walls); },
        [&] {
            for (int i = 0; i < 1000; ++i) formatAll();
        });
    VyreAttrPropertySource::unregisterForClass(Wall::desc());
}
