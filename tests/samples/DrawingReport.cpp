/*
 * Turns a drawing into text that another process can compare, and reads such text back. For each
 * object, reportOf() joins the filed values with the lines that users see, and writes them under a
 * line with the handle and the class name. readReport() splits the text at these object lines and
 * builds the content again. Both sides depend on this line format, so they have to change
 * together.
 */
#include "DrawingReport.h"

#include <numeric>
#include <set>

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "graphics/OxGiRecorder.h"
#include "settings/base/VyreBaseProtocols.h"

namespace {

// Returns what users see of an object: its values and its picture.
std::string describeForUsers(OxDbObject& object) {
    std::ostringstream shown;
    if (IVyreAttributeBin* const bin = vyreGetAttributeBin(&object)) {
        KivULongList ids;
        bin->getAttrIds(ids);
        const OxDbObjectId settings = VyreBaseProtocols::of(&object)->getDisplayContextId(&object);
        // Sorted by text, because the order of the ids can differ between processes like the
        // numbers themselves.
        std::set<std::string> values;
        for (const std::uint32_t id : ids) {
            VyreAttribute value(id);
            CString text;
            // An attribute without a value starts with an empty text and is still listed.
            if (bin->getAttribute(value)) value.formatValue(text, settings);
            VyreAttributeBin::resolveFieldText(*bin, text, {});
            values.insert(utf8Of(VyreAtom(id).name(true)) + " = " + utf8Of(text));
        }
        for (const std::string& value : values) shown << value << '\n';
    }
    if (auto* const entity = oxrxCast<OxDbEntity>(&object)) {
        OxGiRecorder drawn;
        drawn.drawForAllViewports(*entity);
        shown << drawn.toText();
    }
    return shown.str();
}

}  // namespace

std::string reportOf(OxDbDatabase& drawing) {
    std::ostringstream report;
    VyreDatabaseDataVyreBase::of(&drawing)->fileIdMap().setKeepsOldNumbers(false);
    for (const auto& [handle, object] : contentOf(drawing, OxDbDwgFiler::kFileFiler)) {
        std::vector<DwgValue> values = object.record.values();
        const SmartObject<OxDbObject> opened(dwgIdOfHandle(&drawing, handle));
        std::istringstream lines(describeForUsers(*opened));
        for (std::string line; std::getline(lines, line);) values.push_back(textOfUtf8(line));
        // The null flag is cleared for the lookup, so an id with this flag is also replaced by its
        // name.
        for (DwgValue& value : values)
            if (const VyreAtom atom(value.as<std::uint32_t>() & ~VyreAttribute::kNULLVALUE);
                value.kind() == DwgKind::UInt32 && atom.isRuntime() && *atom.name(true))
                value = atom.name(true);  // leaves colours and other numbers unchanged
        report << "object " << handle << ' ' << object.name << '\n' << DwgRecord(values).toText();
    }
    return report.str();
}

std::string describeForUsers(const std::vector<OxDbObjectId>& ids) {
    // Sorts the texts, so the order of the ids has no effect, and keeps equal ones, so two
    // identical signs still count as two.
    std::multiset<std::string> texts;
    for (const OxDbObjectId id : ids) texts.insert(describeForUsers(*SmartObject<OxDbObject>(id)));
    return std::accumulate(texts.begin(), texts.end(), std::string());
}

DrawingContent readReport(std::istream& report) {
    DrawingContent content;
    std::string line, record;
    ObjectContent* object = nullptr;
    // Completes the object read so far. Before the first object line there is none, and only the
    // collected text is cleared.
    const auto end = [&] {
        if (object) object->record = DwgRecord::fromText(record).value();
        record.clear();
    };
    while (std::getline(report, line)) {
        std::istringstream words(line);
        std::string word;
        std::uint64_t handle = 0;
        if (words >> word; word != "object") {
            record += line + '\n';
            continue;
        }
        end();
        words >> handle;
        object = &content[handle];
        words >> object->name;
    }
    // No object line follows the last object, so it is completed here.
    end();
    return content;
}
