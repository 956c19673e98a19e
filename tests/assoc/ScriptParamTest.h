/*
 * Gives tests of script parameters a round trip through memory. written() records an object's
 * fields with a DwgRecorder, read() plays such a record back through a DwgPlayer, and addPool()
 * fills a drawing's string pool from a record made by hand. Writing and reading use the fixture's
 * own drawing unless another one is passed.
 */
#pragma once

#include "assoc/VyreDbScriptStringPool.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "support/PrintText.h"
#include "support/SettingsTest.h"

// Writes and reads script parameters, and objects that contain them, in any class version.
class ScriptParamTest : public SettingsTest {
protected:
    template <class Filed>
    DwgRecord written(const Filed& filed, int version, OxDbDatabase* to = nullptr) {
        DwgRecord record;
        DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, to ? to : &drawing);
        EXPECT_EQ(filed.dwgOutFields(&recorder, version), Quarn::eOk);
        return record;
    }
    template <class Filed>
    Quarn::ErrorStatus read(Filed& filed, const DwgRecord& record, int version, OxDbDatabase* from = nullptr) {
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, from ? from : &drawing);
        const auto status = filed.dwgInFields(&player, version);
        // Leftover values count as an error only if the read succeeded, because a failed read may
        // stop anywhere.
        EXPECT_TRUE(status || player.remaining() == 0);
        return status;
    }

    // Adds a string pool to a drawing. It contains the given strings for each use.
    static OxDbObjectId addPool(OxDbDatabase& to, std::initializer_list<CString> texts) {
        std::vector<DwgValue> values;
        // The pool's record holds four lists in a row, each a count followed by its strings: "a"
        // and "b" give 2, a, b four times.
        for (int use = 0; use < 4; ++use) {
            values.emplace_back(static_cast<std::int32_t>(texts.size()));
            values.insert(values.end(), texts.begin(), texts.end());
        }
        const OxDbObjectId id = VyreDatabaseDataVyreBase::of(&to)->getScriptStringPoolId();
        const OpenedObject<VyreDbScriptStringPool> pool(id, OxDb::kForWrite);
        const DwgRecord record(values);
        DwgPlayer player(record);
        EXPECT_EQ(pool->dwgInFieldsVersioned(&player, 1214), Quarn::eOk);
        return id;
    }
};
