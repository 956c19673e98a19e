#pragma once

#include <gtest/gtest.h>

#include <iostream>
#include <map>
#include <sstream>
#include <string>

#include "database/OxDbDatabase.h"
#include "filers/DwgRecorder.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "text/Encodings.h"

// The content of a drawing: each object that isn't erased, by its handle. Tests compare it with the content at another
// time, or with the content of the saved file.
//
//     const DrawingContent before = contentOf(drawing);
//     …
//     expectSame(contentOf(drawing), before, "undo");
struct ObjectContent {
    std::string name;
    DwgRecord record{DwgRecord::Ids::handles};
    bool operator==(const ObjectContent& other) const { return record == other.record; }
};
using DrawingContent = std::map<std::uint64_t, ObjectContent>;

// With `kUndoFiler`, the objects that watch a node are left out, because undo doesn't restore them. With `kFileFiler`,
// they are included, and ids of erased objects are replaced by null, as in a file.
inline DrawingContent contentOf(const OxDbDatabase& of, OxDbDwgFiler::Type type = OxDbDwgFiler::kUndoFiler) {
    DrawingContent content;
    for (std::size_t i = 0; i < of.objects().size(); ++i) {
        const SmartObject<OxDbObject> object(of.objects().idAt(i));
        if (!object || object->objectId().isEffectivelyErased()) continue;
        ObjectContent& entry = content[object->handle().value()];
        entry.name = utf8Of(CString(object->isA()->name()));
        const bool isNode = oxrxCast<VyreDbTreeNode>(&*object);
        DwgRecorder recorder(entry.record, isNode ? type : OxDbDwgFiler::kFileFiler, object->database());
        EXPECT_EQ(object->dwgOutFields(&recorder), Quarn::eOk);
        if (type == OxDbDwgFiler::kFileFiler)
            entry.record.changeIds([&](DwgKind, OxDbObjectId handle) {
                const OxDbObjectId id = dwgIdOfHandle(object->database(), handle.value());
                return id.isEffectivelyErased() ? OxDbObjectId() : handle;
            });
    }
    return content;
}

// Prints the first lines that differ.
inline void printDifference(const DwgRecord& now, const DwgRecord& then) {
    std::istringstream a(now.toText()), b(then.toText());
    std::string x, y;
    for (int line = 0, told = 0; told < 6; ++line) {
        const bool hasX = bool(std::getline(a, x)), hasY = bool(std::getline(b, y));
        if (!hasX && !hasY) break;
        if (!hasX) x = "-";
        if (!hasY) y = "-";
        if (x != y) ++told, std::cerr << "    " << line << ": now " << x << " | then " << y << '\n';
    }
}
inline void expectSame(const DrawingContent& now, const DrawingContent& then, const std::string& when) {
    if (now == then) return;
    ADD_FAILURE() << when;
    for (const auto& [handle, object] : then) {
        const auto found = now.find(handle);
        if (found != now.end() && found->second == object) continue;
        std::cerr << (found == now.end() ? "  missing: " : "  differs: ") << object.name << ' ' << handle << '\n';
        if (found != now.end()) printDifference(found->second.record, object.record);
    }
    for (const auto& [handle, object] : now)
        if (!then.contains(handle)) std::cerr << "  new: " << object.name << ' ' << handle << '\n';
}
